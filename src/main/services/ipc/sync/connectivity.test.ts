import { runMain } from '@main/testing/running-main';
import { expect, it, onTestFinished, vi } from 'vitest';

// As after a long outage.
vi.mock('../../realtime/reconnect-delay', () => ({ computeMqttReconnectDelay: () => 3_600_000 }));

it('reconnects as soon as a window finds the server back, without sitting out the pause', async () => {
  const app = await runMain();
  onTestFinished(() => app.release());
  const main = await app.signIn('trainer');
  await app.server.goOffline();
  await vi.waitFor(() => expect(main.page.received('realtime:reconnecting')).toHaveLength(1));
  expect(await app.ask('sync:checkConnectivity')).toEqual({ success: true, data: false });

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
  await journal.idle();
  journal.clear();
  database.write('profiles', { id: userId, first_name: 'Renate' });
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
