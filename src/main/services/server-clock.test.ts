/*
 * Checks that the app keeps to the server's time while this machine's clock is wrong or gets
 * changed. Three of the tests run the whole main process against a test server and shift the faked
 * `Date` and the server's offset in opposite directions, so that the server stays at the real
 * time. The remaining one calls the clock module directly. Banners serve as evidence, since a row
 * that is taken for an old one gets none.
 */
import { randomUUID } from 'node:crypto';
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { runMain } from '@main/testing/running-main';
import { expect, it, onTestFinished, vi } from 'vitest';

const HOUR_MS = 3_600_000;

it('shows banners although this machine’s clock is an hour ahead', async () => {
  const app = await runMain();
  onTestFinished(() => app.release());
  onTestFinished(() => void vi.useRealTimers());
  // Only `Date` is faked, so timers and the network run as usual, and the faked time moves on with
  // the real one.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + HOUR_MS, shouldAdvanceTime: true });
  const { account, broker, clock, companyId, database } = app.server;
  clock.offsetMs = -HOUR_MS;
  await app.signIn('trainer');
  const trainer = account('trainer').userId;
  await vi.waitFor(
    () =>
      expect(app.log.lines().join()).toContain(`Subscribed to quorvandel/users/${trainer}/chat/`),
    10_000,
  );

  // What arrives during the first catch-up gets one banner a conversation. It ends with this file.
  const cursors = join(app.desktop.app.userData, 'chat-event-state.json');
  await vi.waitFor(() => expect(existsSync(cursors)).toBe(true), 10_000);
  // Stamped by the server's clock, these rows look an hour old to anything that compares them with
  // this machine's.
  const news = () => ({ id: randomUUID(), created_at: new Date(clock.now()).toISOString() });
  const notice = { recipient_id: trainer, is_read: false, title: 'Neu', company_id: companyId };
  database.write('notifications', { ...news(), ...notice });
  // Two, because if they were taken for old ones, the last would still get a banner.
  for (const content of ['Hallo?', 'Bist du da?']) {
    const message = {
      ...news(),
      content,
      conversation_id: 'chat',
      sender_id: account('client').userId,
    };
    broker.publish(trainer, 'chat', { op: 'created', data: message });
  }
  // `vi.waitFor` moves the faked clock with each of its looks, and so makes the notice an old one.
  const { shown } = app.desktop.notifications;
  // This timer comes from Node and isn't faked: up to 150 looks of 100 ms, about 15 seconds, for
  // one notice and two messages.
  for (let look = 0; look < 150 && shown.length < 3; look += 1) await setTimeout(100);
  expect(shown).toHaveLength(3);
});

it('shows what is new after a start offline with a wrong clock, also once that is set right', async () => {
  let app = await runMain();
  // Reads the variable only at the end, and so releases the run that was started last.
  onTestFinished(() => app.release());
  onTestFinished(() => void vi.useRealTimers());
  await app.signIn('trainer');
  const { account, clock, companyId, database } = app.server;
  await app.server.goOffline();
  // The clock jumps between two runs. The next one finds no step to measure, because it first
  // reads the machine's start off the wrong clock; only an answer from the server can tell it the
  // difference.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + HOUR_MS, shouldAdvanceTime: true });
  clock.offsetMs = -HOUR_MS;
  app = await runMain(app);
  await vi.waitFor(
    () => expect(app.log.lines()).toContain('[Login] SDK realtime service initialized'),
    10_000,
  );
  await app.server.goOnline();

  const arrive = async (title: string) => {
    const created_at = new Date(clock.now()).toISOString();
    const recipient_id = account('trainer').userId;
    const notice = { id: randomUUID(), company_id: companyId, recipient_id, is_read: false };
    database.write('notifications', { ...notice, created_at, title });
    const { triggerHintDeltaSync } = await import('./realtime/realtime-sync-hints');
    await triggerHintDeltaSync('notifications');
    expect(app.desktop.notifications.shown.at(-1)).toMatchObject({ title });
  };
  await arrive('Ahead');
  // Setting the clock back by an hour moves the computed start of the machine by -3,600,000 ms.
  // That is beyond the 60,000 ms allowed for small corrections, so an offset of -3,600,000 becomes
  // 0 and the server's time goes on without a jump.
  vi.setSystemTime(clock.now());
  clock.offsetMs = 0;
  await arrive('Set right');
});

it('still tells the time of the server when this machine’s clock is set offline', async () => {
  onTestFinished(() => void vi.useRealTimers());
  const { noteServerTime, serverNow } = await import('./server-clock');
  const now = Date.now();
  // The header drops the milliseconds and may be up to 999 ms behind `now`, hence the tolerance of
  // two seconds below.
  noteServerTime(new Response(null, { headers: { Date: new Date(now).toUTCString() } }), now);
  vi.useFakeTimers({ toFake: ['Date'], now: now + HOUR_MS });
  expect(Math.abs(serverNow() - now)).toBeLessThan(2000);
});

it('still tells the time of the server after a start offline on a machine whose clock is wrong', async () => {
  let app = await runMain();
  onTestFinished(() => app.release());
  onTestFinished(() => void vi.useRealTimers());
  const { clock } = app.server;
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + HOUR_MS, shouldAdvanceTime: true });
  clock.offsetMs = -HOUR_MS;
  // The answers to the sign-in teach this run the offset of minus one hour. It differs from the
  // saved one by more than a minute, so it is written to disk, where the start offline finds it.
  await app.signIn('trainer');
  await app.server.goOffline();
  app = await runMain(app);
  const { serverNow } = await import('./server-clock');
  expect(Math.abs(serverNow() - clock.now())).toBeLessThan(2000);
});
