/*
 * Runs background passes of the real main process against a test server and checks how they date
 * the data, how much they ask for and when they have figures computed anew. All tests share one
 * app, signed in once as the owner, so each starts from the mirror that the previous ones left.
 * Those that move the clock put it back before they end.
 */
import { type RunningMain, runMain } from '@main/testing/running-main';
import { DAY_MS } from '@shared/days/civil-day';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';

let app: RunningMain;
let page: Awaited<ReturnType<RunningMain['signIn']>>['page'];
beforeAll(async () => {
  app = await runMain();
  ({ page } = await app.signIn('owner'));
}, 60_000);
afterAll(() => app.release());

it('dates the data by the server, of whose day a clock that is ahead knows nothing', async () => {
  const { sdkSyncService } = await import('./sdk-sync-service');
  // Machine and server are shifted by a day in opposite directions, which leaves the server at the
  // real time. A date taken from the machine would lie a day ahead and fail the comparison below.
  vi.setSystemTime(Date.now() + DAY_MS);
  app.server.clock.offsetMs = -DAY_MS;
  await vi.waitUntil(async () => (await sdkSyncService.runBackgroundSync()) === 'complete');
  vi.useRealTimers();
  app.server.clock.offsetMs = 0;
  expect(Date.parse(sdkSyncService.mirrorAsOf() ?? '')).toBeLessThanOrEqual(Date.now());
});

it('dates the data by the beginning of a pass in which the machine slept for days', async () => {
  const { sdkSyncService } = await import('./sdk-sync-service');
  const { mirrorReader } = await import('../persistence/reader/mirror-reader');
  const asleepAt = Date.now();
  // Not awaited yet: the clock has to jump while the pass is under way.
  const pass = sdkSyncService.runBackgroundSync();
  vi.setSystemTime(asleepAt + 5 * DAY_MS);
  expect(await pass).toBe('complete');
  vi.useRealTimers();
  const marks = [sdkSyncService.mirrorAsOf(), mirrorReader.recordsFetchedAt()];
  // The server's time is known only to about a second, hence the 1000 ms. A mark that is missing
  // fails as well, since a comparison with NaN is false.
  expect(marks.map((mark) => Date.parse(mark ?? '') <= asleepAt + 1000)).toEqual([true, true]);
});

it('asks once while nothing changes, and still finds the first row of an empty table', async () => {
  const { sdkSyncService } = await import('./sdk-sync-service');
  const { getMqttRealtimeService } = await import('../realtime/mqtt-realtime-service');
  const { mainSdkService } = await import('../sdk/main-sdk-service');
  // Only the passes themselves, without hints from the server.
  getMqttRealtimeService().cleanup();
  const { database, companyId, journal } = app.server;
  const requestsOfPass = async () => {
    // Waits for requests that are still running before it clears the journal, or they would be
    // counted for the next pass.
    await journal.idle();
    journal.clear();
    expect(await sdkSyncService.runBackgroundSync()).toBe('complete');
    return journal.requests
      .map(({ target }) => target)
      .filter((path) => path.includes('/sync/') && !path.includes('/diagnostics/'));
  };
  // This pass fetches whatever earlier tests left behind; only the next one shows what a pass
  // without changes costs.
  await requestsOfPass();
  expect(await requestsOfPass()).toEqual(['/api/v1/sync/metadata']);

  const { id } = database.write('kb_courses', { company_id: companyId, title: 'First steps' });
  // One request for the metadata and one for the table that has its first row.
  expect(await requestsOfPass()).toHaveLength(2);
  expect(await mainSdkService.getOfflineRepo('kb_courses').getById(String(id))).not.toBeNull();
});

it('judges every client anew after days without the server, though none of them did anything', async () => {
  const { sdkSyncService } = await import('./sdk-sync-service');
  const { sdkStorage } = await import('../persistence/sdk-storage');
  const { mirrorReader, RECORDS_FETCHED_MARK } = await import(
    '../persistence/reader/mirror-reader'
  );
  const passAfter = async (days: number) => {
    const last = new Date(Date.now() - days * DAY_MS).toISOString();
    // Sets the mark back to make it look as if the last complete fetch was that many days ago.
    sdkStorage.setSyncCursor(RECORDS_FETCHED_MARK, last);
    const revision = sdkStorage.getAnalyticsInputRevision('anybody');
    // Whoever reads one of them looks back from the last known day: calendars and figures, or goals.
    const messages = () =>
      ['day_overrides', 'progress_metrics'].map(
        (table) => page.received(`sync:changes:${table}`).length,
      );
    // Counted before the pass, because messages from earlier passes remain in the page's list.
    const heard = messages();
    const outcome = await sdkSyncService.runBackgroundSync();
    return {
      outcome,
      isKnown: mirrorReader.recordsFetchedAt() !== last,
      hasNewFigures: sdkStorage.getAnalyticsInputRevision('anybody') !== revision,
      tellsWindows: messages().every((count, index) => count > (heard[index] ?? 0)),
    };
  };
  // Figures and messages go together: after a short gap neither may change, after days both must.
  const [same, anew] = [false, true].map((is) => ({ hasNewFigures: is, tellsWindows: is }));
  // 0.02 days are about 29 minutes.
  expect(await passAfter(0.02)).toEqual({ outcome: 'complete', isKnown: true, ...same });
  expect(await passAfter(3)).toEqual({ outcome: 'complete', isKnown: true, ...anew });

  // A table that can't be reached says something of the clients' days only if it holds them. One that
  // the server fails on may do so for weeks, in which nobody's misses may vanish.
  const { database, companyId, faults } = app.server;
  for (const [table, fault, isKnown] of [
    ['tasks', { before: 'cut' }, true],
    ['workout_sessions', { answer: { status: 500 } }, true],
    ['nutrition_entries', { before: 'cut' }, false],
  ] as const) {
    // Without a new row the pass would have no reason to ask for this table, and the fault would
    // never be met.
    database.write(table, { company_id: companyId });
    // Replaces only the first underscore, which is enough for these names: `workout_sessions`
    // becomes `/sync/workout-sessions`.
    faults.everywhere(fault, (_, path) => path.endsWith(`/sync/${table.replace('_', '-')}`));
    // The pass fails in all three cases, but the mark stays three days old only where entries of
    // the clients' days couldn't be reached.
    expect(await passAfter(3)).toMatchObject({ outcome: 'failed', isKnown });
  }
});
