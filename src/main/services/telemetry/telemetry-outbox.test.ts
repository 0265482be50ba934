import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { type RunningMain, runMain } from '@main/testing/running-main';
import { afterEach, expect, it, vi } from 'vitest';
import { spansOf } from '../../../../demo/reports/staff-time';
import { eventsOf } from '../../../../demo/reports/telemetry-events';

const STAFF_TIME = 'POST /api/v2/staff/activity/staff-time';
const USAGE = 'POST /api/v1/product-analytics/events';

let main: RunningMain;
afterEach(() => main.release());

const userId = () => main.server.account('trainer').userId;
const held = (kind: Parameters<typeof eventsOf>[1]) =>
  eventsOf(main.server.documents, kind, userId());
const fileOf = (...path: string[]) => join(main.desktop.app.userData, ...path);
const queued = async (kind: string) => (await import('./outbox/store')).activeStore.take(kind, 99);
const flush = async () =>
  (await import('./outbox/event-outbox')).flushEventOutboxForTrigger('periodic');
const useFeature = (name: string) => main.ask('product-usage:signal', { kind: 'feature', name });

const span = (duration_seconds: number) => ({
  feature_area: 'analytics',
  started_at: '2031-01-01T10:00:00.000Z',
  duration_seconds,
});

async function signIn(): Promise<void> {
  main = await runMain(undefined, undefined, { packaged: true });
  await (await main.signIn('trainer')).focus();
  await vi.waitUntil(
    async () => held('app-opened').length > 0 && (await queued('app_opened')).length === 0,
  );
}

it('delivers every event once, through lost responses and a restart without the server', async () => {
  await signIn();
  const { server } = main;
  const lost = ([STAFF_TIME, USAGE] as const).map((route) =>
    server.faults.always(route, { after: 'cut' }),
  );
  const response = await main.ask('screen-time:enqueue', [
    span(12.9),
    span(0),
    span(0.5),
    { duration_seconds: 1 },
  ]);
  expect(response).toEqual({ success: true, data: { queued: 1 } });
  await useFeature('kb_assigned');
  await flush();
  await Promise.all([server.journal.ended(STAFF_TIME), server.journal.ended(USAGE)]);

  await server.goOffline();
  await main.ask('screen-time:enqueue', [span(5400.7)]);
  await useFeature('intake_rejected');
  await main.desktop.app.quit();
  for (const mend of lost) mend();
  await server.goOnline();
  main = await runMain(main, undefined, { packaged: true });

  // The broker's connection is the sign that the server is back. It follows the first screen.
  await vi.waitUntil(
    async () => [...(await queued('staff_time')), ...(await queued('product_usage'))].length === 0,
    { timeout: 15_000 },
  );
  expect(spansOf(server.documents, userId()).map((each) => each.duration_seconds)).toEqual([
    12, 3600,
  ]);
  expect(held('product-usage').map(({ name }) => name)).toEqual([
    'sign_in',
    'kb_assigned',
    'intake_rejected',
  ]);
  expect(held('app-opened')).toHaveLength(1);
});

it('empties the queue at an opt-out even when the file cannot be written, and then stays off', async () => {
  await signIn();
  await useFeature('kb_assigned');
  expect(await queued('product_usage')).not.toEqual([]);
  mkdirSync(fileOf('telemetry', 'product-usage.json'), { recursive: true });
  await expect(main.ask('product-usage:setting:set', 'no')).rejects.toThrow('invalid setting');
  await expect(main.ask('product-usage:setting:set', false)).rejects.toThrow();
  await expect(main.ask('product-usage:setting:set', true)).rejects.toThrow();
  await useFeature('kb_assigned');
  expect(await queued('product_usage')).toEqual([]);
  main = await runMain(main, undefined, { packaged: true });
  expect(await main.ask('product-usage:setting:get')).toEqual({ available: true, enabled: false });
});

it('collects no usage in an unpackaged build, and only searches of the catalogues', async () => {
  main = await runMain();
  await main.signIn('trainer');
  await useFeature('kb_assigned');
  expect(await queued('product_usage')).toEqual([]);
  const search = { domain: 'food', surface: 'picker', query: ' oats ', resultCount: 2.6 };
  for (const change of [{}, { query: ' ' }, { domain: 'client' }])
    await main.ask('search-analytics:search', { ...search, ...change });
  for (const entityId of [userId(), '1234'])
    await main.ask('search-analytics:click', { ...search, entityKind: 'food', entityId, rank: -1 });
  await expect
    .poll(() => flush().then(() => held('search-events')))
    .toMatchObject([
      { query: 'oats', trigger: 'typed', result_count: 3 },
      { result_count: 0, clicked_entity_id: userId(), clicked_rank: 0 },
    ]);
});

it('moves the older queues once, and undoes an opening that was not queued', async () => {
  main = await runMain();
  const { sdkOutboxDb } = await import('../persistence/outbox-db');
  const { migrateLegacyEventQueues } = await import('./legacy-queues');
  const { recordAppOpen, appOpenStatePath } = await import('./app-open');
  const { activeStore: store } = await import('./outbox/store');
  const [db, path] = [sdkOutboxDb(), appOpenStatePath()];
  const state = () => JSON.parse(readFileSync(path, 'utf8'));
  db?.exec(`CREATE TABLE _screen_time_queue AS SELECT 's' AS id, 'goals' AS feature_area,
    NULL AS client_id, '2031-01-01' AS started_at, 5 AS duration_seconds, 1 AS queued_at`);
  for (const staffTime of [1, 0]) {
    writeFileSync(path, JSON.stringify({ installationId: 'i', pending: ['2031-01-01', 7, 'x'] }));
    expect(migrateLegacyEventQueues({ db, store, appOpenStatePath: path })).toEqual({
      staffTime,
      appOpened: 2,
    });
  }
  expect([store.count('staff_time'), store.count('app_opened')]).toEqual([1, 2]);
  expect(state()).toEqual({ installationId: 'i', lastRecordedAt: null });

  writeFileSync(path, JSON.stringify({ installationId: 'i', own: 1 }));
  expect(await recordAppOpen()).toBe(false);
  expect(state()).toEqual({ installationId: 'i', own: 1, lastRecordedAt: null });
});
