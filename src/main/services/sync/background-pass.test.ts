import { type RunningMain, runMain } from '@main/testing/running-main';
import { DAY_MS } from '@shared/days/civil-day';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';

let app: RunningMain;
beforeAll(async () => {
  app = await runMain();
  await app.signIn('owner');
}, 60_000);
afterAll(() => app.release());

it('dates the data by the server, of whose day a clock that is ahead knows nothing', async () => {
  const { sdkSyncService } = await import('./sdk-sync-service');
  vi.setSystemTime(Date.now() + DAY_MS);
  app.server.clock.offsetMs = -DAY_MS;
  await vi.waitUntil(async () => (await sdkSyncService.runBackgroundSync()) === 'complete');
  vi.useRealTimers();
  app.server.clock.offsetMs = 0;
  expect(Date.parse(sdkSyncService.mirrorAsOf() ?? '')).toBeLessThanOrEqual(Date.now());
});

it('asks once while nothing changes, and still finds the first row of an empty table', async () => {
  const { sdkSyncService } = await import('./sdk-sync-service');
  const { getMqttRealtimeService } = await import('../realtime/mqtt-realtime-service');
  const { mainSdkService } = await import('../sdk/main-sdk-service');
  // Only the passes themselves, without hints from the server.
  getMqttRealtimeService().cleanup();
  const { database, companyId, journal } = app.server;
  const requestsOfPass = async () => {
    await journal.idle();
    journal.clear();
    expect(await sdkSyncService.runBackgroundSync()).toBe('complete');
    return journal.requests.map(({ target }) => target).filter((path) => path.includes('/sync/'));
  };
  await requestsOfPass();
  expect(await requestsOfPass()).toEqual(['/api/v1/sync/metadata']);

  const { id } = database.write('kb_courses', { company_id: companyId, title: 'First steps' });
  expect(await requestsOfPass()).toHaveLength(2);
  expect(await mainSdkService.getOfflineRepo('kb_courses').getById(String(id))).not.toBeNull();
});
