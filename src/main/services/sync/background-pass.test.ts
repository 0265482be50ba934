import { runMain } from '@main/testing/running-main';
import { expect, it, onTestFinished } from 'vitest';

it('asks once while nothing changes, and still finds the first row of an empty table', async () => {
  const app = await runMain();
  onTestFinished(() => app.release());
  const { sdkSyncService } = await import('./sdk-sync-service');
  const { getMqttRealtimeService } = await import('../realtime/mqtt-realtime-service');
  const { mainSdkService } = await import('../sdk/main-sdk-service');
  await app.signIn('owner');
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
