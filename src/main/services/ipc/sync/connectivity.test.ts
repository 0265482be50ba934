/*
 * Checks that the app recovers by itself after an outage or a change of network: it reconnects,
 * downloads what it missed and sends again what hangs. Each test breaks the running server or its
 * network, waits until the app has run into that, and then triggers the recovery. The waits
 * between these steps matter, as a recovery that came too early would find nothing to repair. The
 * first two tests start an app of their own; the group below shares one, with one signed-in
 * trainer.
 */
import { randomUUID } from 'node:crypto';
import { type RunningMain, runMain } from '@main/testing/running-main';
import { afterAll, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';

// As after a long outage.
vi.mock('../../realtime/reconnect-delay', () => ({ computeMqttReconnectDelay: () => 3_600_000 }));

// The mocked delay is 3,600,000 ms, an hour, so a reconnection within the test can't come from the
// timer.
it('reconnects as soon as a window finds the server back, without sitting out the pause', async () => {
  const app = await runMain();
  onTestFinished(() => app.release());
  const main = await app.signIn('trainer');
  await app.server.goOffline();
  await vi.waitFor(() => expect(main.page.received('realtime:reconnecting')).toHaveLength(1));
  // This check has to fail first: the handler restores connections only when a check succeeds
  // after one that didn't.
  expect(await app.ask('sync:checkConnectivity')).toEqual({ success: true, data: false });

  // The sign-in has already connected once or more, so the test looks for one connection beyond
  // this count.
  const connections = main.page.received('realtime:connected').length;
  await app.server.goOnline();
  expect(await app.ask('sync:checkConnectivity')).toEqual({ success: true, data: true });
  await vi.waitFor(() =>
    expect(main.page.received('realtime:connected')).toHaveLength(connections + 1),
  );
});

it('brings at once what changed while the server was down and only its hints came through', async () => {
  const app = await runMain();
  onTestFinished(() => app.release());
  await app.signIn('trainer');
  const { database, faults, journal } = app.server;
  const recover = faults.everywhere({ answer: { status: 503 } });
  expect(await app.ask('sync:checkConnectivity')).toMatchObject({ data: false });
  const { userId } = app.server.account('trainer');
  // Requests left over from the sign-in must be finished and forgotten, or the wait below could
  // end on one of them.
  await journal.idle();
  journal.clear();
  database.write('profiles', { id: userId, first_name: 'Renate' });
  // The download that the write set off has now failed. Only then does the server recover, so the
  // new name can't have arrived through that attempt.
  await journal.ended('GET /api/v1/sync/profiles');

  recover();
  expect(await app.ask('sync:checkConnectivity')).toMatchObject({ data: true });
  await vi.waitFor(
    async () =>
      expect(await app.ask('profiles:get', userId)).toMatchObject({
        data: { first_name: 'Renate' },
      }),
    { timeout: 10_000, interval: 50 },
  );
});

describe('what hangs is sent again', () => {
  const PUSH = 'POST /api/v1/sync/batch';
  const PULL = 'GET /api/v2/staff/sync/client-notes';
  let app: RunningMain;
  let trainer: string;
  beforeAll(async () => {
    app = await runMain();
    trainer = app.server.account('trainer').userId;
    await app.signIn('trainer');
    await app.server.journal.idle();
  });
  afterAll(() => app.release());
  // Without this, a wait for an arrival could be satisfied by the request of an earlier test.
  beforeEach(() => app.server.journal.clear());

  const note = () => ({ id: randomUUID(), user_id: trainer, content: 'x' });
  const joinAnotherNetwork = async () => app.desktop.changeNetwork();

  it('when the machine joins another network: an edit', async () => {
    const { database, faults, journal } = app.server;
    const edit = note();
    faults.next(PUSH, { before: 'silence' });
    await app.ask('clientNotes:create', edit);
    // The network may change only once the push is under way; before that, nothing hangs that
    // could be sent again.
    await journal.arrived(PUSH);
    app.desktop.changeNetwork();
    await vi.waitFor(() => expect(database.live('client_notes', edit.id)).toBeDefined());
  });

  it('without forgetting that it may have arrived, when there is no network yet', async () => {
    const { database, faults } = app.server;
    const edit = note();
    const stored = () => database.live('client_notes', edit.id);
    // Here the server stores the note and only its response is missing, as the wait for the stored
    // row shows. The app can't tell this from a push that never arrived.
    faults.next(PUSH, { after: 'silence' });
    await app.ask('clientNotes:create', edit);
    await vi.waitFor(() => expect(stored()).toBeDefined());
    const offline = Object.assign(new TypeError('fetch failed'), { cause: { code: 'ENOTFOUND' } });
    const request = vi.spyOn(globalThis, 'fetch').mockRejectedValue(offline);
    app.desktop.changeNetwork();
    // The second attempt must have failed for lack of a network before the note is deleted.
    await vi.waitFor(() => expect(request.mock.calls.join()).toContain('/sync/batch'));
    // If that failure counted as proof that the note never reached the server, creation and
    // deletion could cancel out locally, and the stored row would stay behind.
    await app.ask('clientNotes:delete', edit.id);
    request.mockRestore();
    app.desktop.changeNetwork();
    await vi.waitFor(() => expect(stored()).toBeUndefined());
    // The tests below rely on hints to start a download, so this one ends only when they are
    // delivered again.
    await vi.waitFor(() => expect(app.server.broker.deliversHintsTo(trainer)).toBe(true));
  });

  it.each([
    ['the machine joins another network', { before: 'silence' }, joinAnotherNetwork],
    ['it does so half-way through the response', { body: 3_600_000 }, joinAnotherNetwork],
    ['the server is back', { before: 'silence' }, endOutage],
  ] as const)('when %s: a download', async (_when, fault, event) => {
    const { database, faults, journal } = app.server;
    const row = note();
    faults.next(PULL, fault);
    database.write('client_notes', row);
    // Makes sure that the download has met its fault before the event that should rescue it.
    await journal.arrived(PULL);
    await event();
    await vi.waitFor(async () =>
      expect(await app.ask('clientNotes:get', row.id)).toMatchObject({ data: { id: row.id } }),
    );
  });

  // Two checks make one recovery: the first gets the 503 and marks the server as unreachable, the
  // second gets through and is taken as the end of the outage.
  async function endOutage(): Promise<void> {
    app.server.faults.next('HEAD /health/liveness', { answer: { status: 503 } });
    await app.ask('sync:checkConnectivity');
    await app.ask('sync:checkConnectivity');
  }
});
