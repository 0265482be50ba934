/*
 * Checks how an outbox survives being saved to a store and loaded again. Changes are put into one
 * outbox and saved, then read back through a second outbox or directly from the stored rows. The
 * cases cover order, partial rewriting, duplicate entries and text that can't be parsed.
 */
import { expect, it } from 'vitest';
import { eachTestStore } from '../../../persistence/testing/each-test-store';
import type { PendingChange } from '../change/pending-change';
import { Outbox } from './outbox';

const test = eachTestStore();
/**
 * Every call builds a fresh outbox over the same store, so a second call acts as a restart: it
 * knows only what was saved.
 */
const open = () => new Outbox('tasks', test.store, () => 0);

const change = (id: string, more: Partial<PendingChange> = {}): PendingChange => ({
  id,
  table: 'tasks',
  operation: 'update',
  data: { title: id },
  timestamp: '2026-01-01T10:00:00.000Z',
  retryCount: 0,
  ...more,
});

const ids = (outbox: Outbox) => outbox.all().map(({ id }) => id);
const many = Array.from({ length: 120 }, (_, at) => `row ${at}`);

it('keeps a long queue in order over a restart, and the table as the first row says', () => {
  const outbox = open();
  for (const id of many) outbox.put(change(id));
  // Putting a queued id again must keep its place, since the order is later compared with the
  // original list.
  outbox.put(change('row 3', { revision: 1 }));
  outbox.save();
  const again = open();
  expect(again.load()).toBe(120);
  expect(ids(again)).toEqual(many);
  expect(again.get('row 3')?.revision).toBe(1);
  expect(test.store.getPendingOutboxCounts()).toEqual(new Map([['tasks', 120]]));
  // Emptying the queue must leave exactly one row, the first, holding an empty list.
  for (const id of many) again.remove(id);
  again.save();
  expect(test.store.getRows('_pending_changes')).toMatchObject([{ id: 'tasks', changes: '[]' }]);
});

it('rewrites only the row that holds an edited change', () => {
  const outbox = open();
  for (const id of many) outbox.put(change(id));
  outbox.save();
  const before = new Map(test.store.getRows('_pending_changes').map((row) => [row.id, row]));
  outbox.put(change('row 70', { revision: 1 }));
  outbox.save();
  // A row that is new since the first save would count as touched too.
  const touched = test.store
    .getRows('_pending_changes')
    .filter((row) => before.get(row.id)?.changes !== row.changes);
  expect(touched.map(({ id }) => id)).toEqual(['tasks#8']);
});

it('folds a row that a stored queue names twice', () => {
  // The later entry wins per column: x goes from 1 to 2, while y stays 1.
  const twice = [change('a', { data: { x: 1, y: 1 } }), change('a', { data: { x: 2 } })];
  test.store.storeRows('_pending_changes', [
    { id: 'tasks', table_name: 'tasks', changes: JSON.stringify(twice) },
  ]);
  const outbox = open();
  outbox.load();
  expect(outbox.all()).toMatchObject([{ id: 'a', data: { x: 2, y: 1 } }]);
});

it('sets an unreadable queue aside before anything is written over it', () => {
  test.store.storeRows('_pending_changes', [
    { id: 'tasks', table_name: 'tasks', changes: '[{"id":"a"' },
  ]);
  const outbox = open();
  outbox.load();
  outbox.put(change('b'));
  outbox.save();
  expect(test.store.getRows('_unreadable_changes')).toMatchObject([{ changes: '[{"id":"a"' }]);
});
