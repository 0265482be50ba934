/*
 * Tests the sync bookkeeping: newest timestamps, table metadata, cursors and counts of queued
 * changes. Apart from the pure timestamp function, everything goes through a test store, so the
 * SQL runs for real.
 */
import { expect, it } from 'vitest';
import type { MirrorRow } from '../sdk-storage';
import { eachTestStore } from '../testing/each-test-store';
import { newestUpdate } from './bookkeeping';

const test = eachTestStore();

const at = (hour: string) => `2026-01-01T${hour}:00:00Z`;

// Equal instants keep the first spelling. 'soon' parses to NaN and gives way to any valid time,
// yet stays when nothing better follows.
it.each([
  [[at('10'), at('09')], at('10')],
  [[at('09'), undefined, at('10')], at('10')],
  [['soon', at('09'), 'later'], at('09')],
  [['soon', 'later'], 'soon'],
  [['2026-01-01T10:00:00+00:00', at('10')], '2026-01-01T10:00:00+00:00'],
  [[undefined], null],
])('finds the newest update of %j', (updates, newest) => {
  expect(newestUpdate(updates.map((updated_at) => ({ updated_at })))).toBe(newest);
});

it('remembers the last batch of a table, not its maximum', () => {
  expect(test.store.getMetadata('tasks')).toEqual({
    lastSyncAt: null,
    lastModified: null,
    rowCount: 0,
  });
  test.store.storeRows('tasks', [{ id: 'a', updated_at: at('10') }]);
  test.store.storeRows('tasks', [{ id: 'b', updated_at: at('09') }]);
  expect(test.store.getMetadata('tasks')).toMatchObject({ lastModified: at('09'), rowCount: 2 });
  // A batch without timestamps yields null, which leaves the earlier 09 in place while the count
  // still rises to 3.
  test.store.storeRows('tasks', [{ id: 'c' }]);
  expect(test.store.getMetadata('tasks')).toMatchObject({ lastModified: at('09'), rowCount: 3 });
});

it('keeps cursors by table', () => {
  test.store.setSyncCursor('tasks', '1');
  test.store.setSyncCursor('tasks', '2');
  test.store.setSyncCursor('epics', '3');
  expect(test.store.getAllSyncCursors()).toEqual(
    new Map([
      ['tasks', '2'],
      ['epics', '3'],
    ]),
  );
  expect(test.store.clearSyncCursor('tasks')).toBe(true);
  // Deleting an absent cursor also succeeds, because true means that none is left.
  expect(test.store.clearSyncCursor('tasks')).toBe(true);
  expect(test.store.getSyncCursor('tasks')).toBeNull();
  // The trigger makes the delete fail, which has to be reported as false and not thrown.
  test.db.exec(`CREATE TRIGGER keep BEFORE DELETE ON _sync_cursors
    BEGIN SELECT RAISE(ABORT, 'locked'); END`);
  expect(test.store.clearSyncCursor('epics')).toBe(false);
});

// The part before '#' names the table, so 2 and 1 add up to 3. Queues without readable changes get
// no entry, not a zero.
it('counts queued changes per table over all parts of its queue', () => {
  const queue = (id: string, changes: string): MirrorRow => ({ id, changes });
  test.store.storeRows('_pending_changes', [
    queue('tasks', JSON.stringify([{ id: 'a' }, { id: 'b' }])),
    queue('tasks#2', JSON.stringify([{ id: 'c' }])),
    queue('epics', 'null'),
    queue('phases', 'no JSON'),
  ]);
  expect(test.store.getPendingOutboxCounts()).toEqual(new Map([['tasks', 3]]));
});
