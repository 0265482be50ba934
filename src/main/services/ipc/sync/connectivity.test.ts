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
