/*
 * Checks how successive changes of one row fold into the single one that still has to be sent. A
 * table of pairs runs through foldPendingChange; the tests after it follow `sent` and `earlier`,
 * which keep a revision in doubt apart from newer edits. afterEarlier and withoutEarlier then
 * resolve that chain, and mutation ids show whether a revision would go out as the same request.
 */
import { expect, it } from 'vitest';
import { mutationIdFor } from './change-identity';
import {
  afterEarlier,
  compensatingDeleteFor,
  foldPendingChange,
  foldUnder,
  mergeHealthEpochs,
  withoutEarlier,
} from './fold-change';
import type { PendingChange } from './pending-change';

/**
 * A delete gets no data by default, since data on it stands for unsent edits that a restore would
 * bring back. `more` comes last and replaces the whole data object.
 */
const change = (
  operation: PendingChange['operation'],
  more: Partial<PendingChange> = {},
): PendingChange => ({
  id: 'row',
  table: 'client_notes',
  operation,
  timestamp: '2026-01-01T10:00:00.000Z',
  retryCount: 0,
  ...(operation !== 'delete' && { data: { a: 'old' } }),
  ...more,
});

const restore = change('update', { data: { deleted_at: null } });
const edit = change('update', { data: { a: 'new' } });
/**
 * `insertAttempted` stops a deletion from cancelling the insert to null, while `sent` makes a
 * later edit keep it whole under `earlier`.
 */
const insertInDoubt = change('insert', { insertAttempted: true, sent: true });

it.each([
  ['a row that never left is gone with its deletion', change('insert'), change('delete'), null],
  [
    'an insert that may have arrived stays, to be undone',
    change('insert', { insertAttempted: true }),
    change('delete'),
    { operation: 'insert', deleteAfterInsert: true },
  ],
  [
    'later fields win, earlier ones stay',
    change('update', { data: { a: 'old', b: 1 } }),
    edit,
    { operation: 'update', data: { a: 'new', b: 1 }, revision: 1 },
  ],
  [
    'an edit of a new row is part of its insert',
    change('insert'),
    edit,
    { operation: 'insert', data: { a: 'new' } },
  ],
  [
    'an edit does not bring a deleted row back',
    change('delete', { data: { b: 1 } }),
    edit,
    { operation: 'delete' },
  ],
  [
    'a restore does, together with the edits that were never sent',
    foldPendingChange(change('update'), change('delete')),
    restore,
    { operation: 'update', data: { a: 'old', deleted_at: null } },
  ],
  [
    'a row created again may be on the server',
    change('delete'),
    change('insert'),
    { operation: 'insert', insertAttempted: true, revision: 1 },
  ],
  [
    'newer edits stay apart from a revision without an answer',
    change('update', { sent: true }),
    edit,
    { data: { a: 'new' }, earlier: { data: { a: 'old' } } },
  ],
  [
    'a deletion waits for an insert without an answer, and drops the edits on top',
    foldPendingChange(insertInDoubt, edit),
    change('delete'),
    { operation: 'insert', data: { a: 'old' }, deleteAfterInsert: true, sent: true },
  ],
  [
    'a deletion keeps the newest edits for a restore when those before it never left',
    change('update', { data: { a: 'old', b: 1 } }),
    change('delete', { data: { a: 'new' } }),
    { operation: 'delete', data: { a: 'new', b: 1 } },
  ],
  [
    'a restore brings those edits back',
    foldPendingChange(foldPendingChange(insertInDoubt, edit) ?? edit, change('delete')),
    restore,
    { operation: 'update', data: { a: 'new', deleted_at: null }, earlier: { data: { a: 'old' } } },
  ],
])('folding: %s', (_, prev, next, expected) => {
  const folded = prev && foldPendingChange(prev, next);
  // Only the listed fields are compared, so each case names what its rule decides. Null means that
  // nothing is left to send.
  if (expected) expect(folded).toMatchObject(expected);
  else expect(folded).toBeNull();
});

it('clears the result of a change that is edited again, without mutating the original', () => {
  const prev = change('update', { lastError: { code: 'x', message: '' }, firstFailedAt: 'then' });
  const folded = foldPendingChange(prev, edit);
  // Looks at the keys, so a field that is still there with the value undefined fails too.
  expect(Object.keys(folded ?? {})).not.toContain('lastError');
  expect(Object.keys(folded ?? {})).not.toContain('firstFailedAt');
  expect(prev).toMatchObject({ data: { a: 'old' }, firstFailedAt: 'then' });
});

it('puts older work under a revision that was sent, without touching that one', () => {
  const kept = change('update', { data: { a: 'kept', b: 'kept' } });
  const live = change('update', { data: { a: 'live' }, sent: true, revision: 3 });
  // `live` is sent, so foldUnderSent decides: its value covers a, which drops out, while b becomes
  // a new update above it.
  const folded = foldPendingChange(kept, live);
  expect(folded).toMatchObject({ data: { b: 'kept' }, earlier: { data: { a: 'live' } } });
  // On moving to `earlier` the revision loses its `sent` flag but stays at 3, so a repeat goes out
  // under the same key.
  expect(folded?.earlier && mutationIdFor(folded.earlier)).toBe(mutationIdFor(live));
  expect(foldPendingChange(live, live)).toBe(live);
  // An update sent after a sent insert implies that the insert has arrived, which leaves nothing
  // to add.
  expect(foldPendingChange(insertInDoubt, live)).toBe(live);
});

it('keeps what others have stored between two edits of a document', () => {
  const plan = (...meals: string[]) => ({ data: { meals: meals.map((text) => ({ text })) } });
  const edit = (base: object, data: object) =>
    change('update', { table: 'nutrition_templates', base: { ...base }, data: { ...data } });
  const older = edit(plan('1', '2', '3'), plan('1', 'older', '3'));
  const newer = edit(plan('theirs', 'older', '3'), plan('theirs', 'older', 'newer'));
  // Meal 1 is still '1' in the older edit but 'theirs' in the newer base. withOlderEdits therefore
  // carries the older edit over to that base first, giving theirs, older, 3; merged directly, the
  // '1' would pass for an edit.
  expect(foldUnder({ ...older, sent: true }, newer)?.data).toEqual(
    plan('theirs', 'older', 'newer'),
  );
});

it('stamps newer edits above what the server has stored, and joins them when it has not', () => {
  const newer = foldPendingChange(
    change('update', { sent: true, data: { a: 1, updated_at: '2026-01-01T10:00:00.000Z' } }),
    change('update', { data: { b: 2, updated_at: '2026-01-01T10:00:01.000Z' } }),
  );
  if (!newer) throw new Error('nothing left');
  // The server stamp has microseconds, and 05.123 would lie below 05.123456, so both stamps move
  // up to 05.124.
  expect(afterEarlier(newer, '2026-01-01T10:00:05.123456Z')).toMatchObject({
    data: { b: 2, updated_at: '2026-01-01T10:00:05.124Z' },
    timestamp: '2026-01-01T10:00:05.124Z',
  });
  expect(withoutEarlier(newer)).toMatchObject({ data: { a: 1, b: 2 } });
});

it('gives each revision a key of its own, which a restart does not change', () => {
  const first = change('update');
  const keys = [
    first,
    foldPendingChange(first, edit),
    { ...first, idempotencyRenewCount: 1 },
    { ...first, timestamp: '2026-01-01T10:00:00.001Z' },
    compensatingDeleteFor(first),
  ].map((each) => mutationIdFor(each as PendingChange));
  expect(new Set(keys).size).toBe(keys.length);
  // The JSON round trip acts as the restart: the key has to follow from the stored fields alone.
  expect(mutationIdFor(JSON.parse(JSON.stringify(first)))).toBe(keys[0]);
  expect(keys[0]).toMatch(/^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/);
});

it('never vouches for older health data under a newer consent', () => {
  // Body takes min(2, 3) = 2; sleep is missing from the newer epochs, so its minimum is not above
  // 0 and the scope drops out.
  expect(mergeHealthEpochs({ body: 2, sleep: 1 }, { body: 3 })).toEqual({ body: 2 });
});

it('keeps an unconfirmed edit beneath an unconfirmed deletion, whatever the outcome of either', () => {
  const fold = (prev: PendingChange, next: PendingChange): PendingChange => {
    const folded = foldPendingChange(prev, next);
    if (!folded) throw new Error('Something has to be sent');
    return folded;
  };
  const sentEdit = { ...edit, sent: true };
  const sentDeletion = { ...fold(sentEdit, change('delete')), sent: true };
  // The chain is now three deep: the restore, the deletion under it, and the edit under that.
  // afterEarlier takes out the middle one and hangs the edit directly under the restore.
  const restored = fold(sentDeletion, restore);

  // The deletion has arrived: the edit goes again as it had left, and the restore waits for it.
  const next = afterEarlier(restored, '2026-01-01T11:00:00.000Z');
  expect(next.earlier && mutationIdFor(next.earlier)).toBe(mutationIdFor(sentEdit));
  // It had not arrived and finds the row deleted: the restore brings it along.
  expect(withoutEarlier(next)?.data).toMatchObject({ a: 'new', deleted_at: null });
});
