import { runMain } from '@main/testing/running-main';
import { expect, it, onTestFinished, vi } from 'vitest';

it('stays incomplete when the server refuses every table, and keeps trying', async () => {
  const app = await runMain();
  onTestFinished(() => app.release());
  const { sdkSyncService } = await import('./sdk-sync-service');
  const { mainSdkService } = await import('../sdk/main-sdk-service');
  await app.signIn('trainer');
  const pull = vi.spyOn(sdkSyncService, 'syncSingleTable').mockRejectedValue(new Error('500'));
  const startLoop = vi.spyOn(sdkSyncService, 'startBackgroundSyncLoop');
  sdkSyncService.reset({ clearData: true });
  expect(await app.ask('sync:startInitialSync')).toMatchObject({ success: false });
  expect(sdkSyncService.isInitialSyncComplete()).toBe(false);
  expect(startLoop).toHaveBeenCalled();

  pull.mockRestore();
  await sdkSyncService.performInitialSync();
  expect(await mainSdkService.getOfflineRepo('profiles').getAll()).not.toEqual([]);
});
