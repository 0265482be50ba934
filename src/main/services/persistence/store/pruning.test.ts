/*
 * Checks which tombstones pruning removes, how often a `Pruner` works and from what size a warning
 * is logged, with ages counted back from the current time.
 */
import { expect, it } from 'vitest';
import { eachTestStore } from '../testing/each-test-store';
import { checkDbSize, Pruner, pruneOldRows } from './pruning';

const test = eachTestStore();

const day = (ago: number) => new Date(Date.now() - ago * 86_400_000).toISOString();
const tombstone = (id: string, ago: number) => ({
  id,
  updated_at: day(ago),
  deleted_at: day(ago),
});

it('removes old tombstones whose delete the server knows, and nothing else', () => {
  // Retention is 365 days, so 367 lies past the cutoff and 363 doesn't. `undated` stays because a
  // NULL `updated_at` never compares as less than the cutoff.
  test.store.storeRows('metric_entries', [
    tombstone('old', 367),
    tombstone('unsent', 800),
    tombstone('young', 363),
    { id: 'undated', deleted_at: day(800) },
    { id: 'live', updated_at: day(2000) },
  ]);
  // The queue row is keyed by table name and holds its changes as JSON text, which is where
  // pruning finds the ids to spare.
  test.store.storeRows('_pending_changes', [
    { id: 'metric_entries', changes: JSON.stringify([{ id: 'unsent', timestamp: day(0) }]) },
  ]);
  expect(pruneOldRows(test.db, ['bad-name', 'metric_entries', 'notifications'])).toBe(1);
  expect(test.store.getRows('metric_entries', true).map(({ id }) => id)).toEqual([
    'unsent',
    'young',
    'undated',
    'live',
  ]);
});

it('runs once a day', () => {
  const pruner = new Pruner();
  const runAt = (hours: number) => {
    test.store.storeRows('notifications', [tombstone('old', 400)]);
    pruner.maybePrune(test.db, Date.now() + hours * 3_600_000);
    return test.store.getRawRowById('notifications', 'old') === null;
  };
  // The refused call at 23 hours doesn't move the last run, so 25 is measured from 0 and exceeds
  // the 24-hour interval.
  expect([runAt(0), runAt(23), runAt(25)]).toEqual([true, false, true]);
});

it('warns of a large database', () => {
  const megabyte = 1024 * 1024;
  // The comparison is strict: exactly 500 MB logs nothing, which leaves one line in the log below.
  expect(checkDbSize(test.db, 500 * megabyte).warning).toBe(false);
  expect(checkDbSize(test.db, 600 * megabyte).warning).toBe(true);
  expect(test.log.lines('warn')).toEqual([
    '[SdkStorage] Database size is 600.0 MB — exceeds 500 MB threshold. Consider pruning old data.',
  ]);
});
