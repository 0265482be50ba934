/*
 * Tests the queue through its channels in a running app: which consents are stored beside a queued
 * record, and what survives a restart or a sign-out. The second test replaces the shared app, so
 * it has to stay last or leave a usable one behind.
 */
import { type RunningMain, runMain } from '@main/testing/running-main';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';

let app: RunningMain;

beforeAll(async () => {
  app = await runMain();
  await app.signIn('trainer');
});
afterAll(() => app.release());

const queue = (verb: string, ...args: unknown[]) => app.ask(`mutation-queue:${verb}`, ...args);

it('captures the consents of a new record once, and none for a record of unknown age', async () => {
  const { healthErasureState } = await import('../../persistence/health/erasure-state');
  const { sdkStorage } = await import('../../persistence/sdk-storage');
  const epochs = vi.spyOn(healthErasureState, 'snapshot').mockReturnValue({ body: 2 });
  const table = 'metric_entries';
  await queue('save', [{ id: 'saved', table }]);
  await queue('upsert', { id: 'new', table });
  await queue('upsert', { id: 'task', table: 'tasks' });
  // From here on a new capture would read 3. The records are cleared and queued again below, yet
  // "new" must keep the 2 from its first time, and "saved" its empty set, as its age was unknown
  // when it came in by save.
  epochs.mockReturnValue({ body: 3 });
  await queue('clear');
  for (const id of ['saved', 'new']) await queue('upsert', { id, table });
  epochs.mockRestore();
  const actor = app.server.account('trainer').userId;
  const intentOf = (id: string) =>
    sdkStorage.getRawRowById('_legal_health_intents', `${actor}:${id}`);
  expect(['saved', 'new', 'task'].map((id) => intentOf(id)?.epochs)).toEqual([
    '{}',
    '{"body":2}',
    undefined,
  ]);
});

it('keeps records in order over a restart, but not over a sign-out', async () => {
  // The record without a time is saved second but must be loaded first, ahead of the one with 5.
  const [late, early] = [{ id: 'late', enqueuedAt: 5, patch: { n: 1 } }, { id: 'early' }];
  expect(await queue('save', [late, early, { id: 'gone' }])).toBe(true);
  expect(await queue('remove', ['gone'])).toBe(true);
  // A numeric id fails the schema, and the whole save with it; the load below shows that the queue
  // kept its earlier records.
  expect(await queue('save', [{ id: 7 }])).toBe(false);
  app = await runMain(app);
  expect(await queue('load')).toEqual([early, late]);
  await app.signOut();
  expect(await queue('load')).toEqual([]);
  expect(await queue('upsert', early)).toBe(true);
});
