/*
 * Runs the first synchronisation of a real main process against a test server and checks what it
 * then reports as complete, missing or still running. Each test starts its own app, signs in a
 * trainer, and makes pulls fail through faults on the server's paths or by replacing
 * `syncSingleTable`. Requests go in through `app.ask`, while the sync service is also called
 * directly to start passes and to read its state. The sync service is imported only after
 * `runMain` has resolved.
 */
import { runMain } from '@main/testing/running-main';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { Fault } from '../../../../demo/http/faults';
import { SyncHttpError } from '../sdk/sync-http-error';

it('stays incomplete when the server refuses every table, and is made up for by the next pass', async () => {
  const app = await runMain();
  onTestFinished(() => app.release());
  const { sdkSyncService } = await import('./sdk-sync-service');
  const { mainSdkService } = await import('../sdk/main-sdk-service');
  await app.signIn('trainer');
  // Each table's pull is rejected here, inside the process, so the server itself needs no fault.
  const pull = vi
    .spyOn(sdkSyncService, 'syncSingleTable')
    .mockRejectedValue(new SyncHttpError('Maintenance', 503));
  // A spy without a replacement still calls through, so the loop really starts.
  const startLoop = vi.spyOn(sdkSyncService, 'startBackgroundSyncLoop');
  sdkSyncService.reset({ clearData: true });
  expect(await app.ask('sync:startInitialSync')).toMatchObject({ success: false, status: 503 });
  expect(sdkSyncService.isInitialSyncComplete()).toBe(false);
  // The loop has to start although the first pass failed.
  expect(startLoop).toHaveBeenCalled();

  // Puts the real pull back; without this the next pass would fail like the first.
  pull.mockRestore();
  expect(await app.ask('sync:now')).toEqual({ success: true, data: 'complete' });
  expect(sdkSyncService.isInitialSyncComplete()).toBe(true);
  // The flag alone could be set without data, so the mirror must also hold rows.
  expect(await mainSdkService.getOfflineRepo('profiles').getAll()).not.toEqual([]);
});

it('opens offline with what an interrupted first pass has brought, and later brings the rest', async () => {
  let app = await runMain();
  // The closure reads `app` when the test ends, so it releases the instance of the last restart.
  onTestFinished(() => app.release());
  const { sdkSyncService } = await import('./sdk-sync-service');
  await app.signIn('trainer');
  const { server } = app;
  // Hits just the pull of `tasks`; the other tables arrive as usual.
  server.faults.everywhere({ before: 'cut' }, (_, path) => path.endsWith('/sync/tasks'));
  sdkSyncService.reset();
  await sdkSyncService.performInitialSync();

  const restartOffline = async () => {
    await server.goOffline();
    app = await runMain(app);
    expect(await app.ask('sync:startInitialSync')).toEqual({ success: true });
    return app.ask('sync:getStatus');
  };
  // One table was never pulled, yet the start succeeds offline and names what is missing.
  expect(await restartOffline()).toMatchObject({ data: { missingTables: ['tasks'] } });

  server.faults.clear();
  await server.goOnline();
  // A single pass may still end as something other than complete, so passes are repeated until one
  // does.
  await vi.waitUntil(
    async () => ((await app.ask('sync:now')) as { data: string }).data === 'complete',
  );
  // Nothing can be pulled offline, so completeness must have survived the restart on its own.
  expect(await restartOffline()).toMatchObject({
    data: { initialSyncComplete: true, missingTables: [] },
  });
});

it('takes a table for complete once it was pulled, not because the others were', async () => {
  const app = await runMain();
  onTestFinished(() => app.release());
  const { sdkSyncService } = await import('./sdk-sync-service');
  await app.signIn('trainer');
  const { faults } = app.server;
  // Returns the function that lifts the fault again. Paths are written with hyphens, the reported
  // table names with underscores.
  const refuse = (answer: Fault, table: string) =>
    faults.everywhere(answer, (_, path) => path.endsWith(`/sync/${table}`));
  const busy = refuse({ answer: { status: 503 } }, 'exercises');
  const broken = refuse({ answer: { status: 500 } }, 'client-notes');
  sdkSyncService.reset({ clearData: true });
  await sdkSyncService.performInitialSync();
  const missing = async () => ((await app.ask('sync:getStatus')) as { data: object }).data;
  expect(await missing()).toMatchObject({ missingTables: ['client_notes', 'exercises'] });

  // A second window needs no more than the first one did.
  await app.server.goOffline();
  expect(await app.ask('sync:startInitialSync')).toEqual({ success: true });
  await app.server.goOnline();

  busy();
  await sdkSyncService.runBackgroundSync();
  // `client-notes` still answers 500 at this point. Only the 503 was lifted, so a table that fails
  // with 500 in the background pass no longer counts as missing.
  expect(await missing()).toMatchObject({ missingTables: [] });
  broken();

  // Refusing `profiles` alone fails the start, whereas the first pass above went through with two
  // other tables refused.
  refuse({ answer: { status: 503 } }, 'profiles');
  sdkSyncService.reset({ clearData: true });
  expect(await app.ask('sync:startInitialSync')).toMatchObject({ success: false, status: 503 });
});

it('keeps a table missing while the server is too busy for it, but not one that it fails on', async () => {
  const app = await runMain();
  onTestFinished(() => app.release());
  const { sdkSyncService } = await import('./sdk-sync-service');
  await app.signIn('trainer');
  // The two statuses that mean "later", 429 and 503, keep their table missing; 500 does not. Hence
  // two names are expected below, not three.
  const answers = { 'nutrition-plans': 429, exercises: 503, 'client-notes': 500 };
  for (const [table, status] of Object.entries(answers))
    app.server.faults.everywhere(
      { answer: { status, headers: { 'retry-after': '60' } } },
      (_, path) => path.endsWith(`/sync/${table}`),
    );
  sdkSyncService.reset({ clearData: true });
  await sdkSyncService.performInitialSync();
  // In the second pass the limited table isn't even asked for.
  for (const _ of [1, 2]) {
    await sdkSyncService.runBackgroundSync();
    expect(sdkSyncService.missingTables()).toEqual(['exercises', 'nutrition_plans']);
    expect(sdkSyncService.mirrorAsOf()).toBeNull();
  }
});

it('catches up after a restart, once the window has filled from the mirror', async () => {
  let app = await runMain();
  onTestFinished(() => app.release());
  await app.signIn('trainer');
  const { userId } = app.server.account('trainer');
  // Reads `app` at the time of the call, so after the restart it asks the new instance.
  const ownName = async () => app.ask('profiles:get', userId);
  app = await runMain(app);
  // Written after the restart, so the mirror can't know this name from the earlier run. The test
  // asks only for the profile, never for a sync.
  app.server.database.write('profiles', { id: userId, first_name: 'Renate' });
  await vi.waitFor(
    async () => expect(await ownName()).toMatchObject({ data: { first_name: 'Renate' } }),
    { timeout: 20_000, interval: 50 },
  );
});

it('reports a running pass, and its end also when it fails', async () => {
  const app = await runMain();
  onTestFinished(() => app.release());
  const { sdkSyncService } = await import('./sdk-sync-service');
  await app.signIn('trainer');
  const status = async () => (await app.ask('sync:getStatus')) as { data: object };
  const pull = vi.spyOn(sdkSyncService, 'syncSingleTable');
  // The failing round comes first, because `mockRestore` in the second round removes the spy for
  // good.
  for (const fails of [true, false]) {
    if (fails) pull.mockRejectedValue(new Error('ECONNRESET'));
    else pull.mockRestore();
    sdkSyncService.reset({ clearData: true });
    // Not awaited, so that the status can be asked while the pass runs. The `catch` is attached at
    // once, which keeps the failing round from raising an unhandled rejection.
    const pass = sdkSyncService.performInitialSync().catch(() => 'failed');
    expect((await status()).data).toMatchObject({ initialSyncComplete: false, isSyncing: true });
    await pass;
    expect((await status()).data).toMatchObject({ initialSyncComplete: !fails, isSyncing: false });
  }
});
