/*
 * Checks that isForeign recognises an own edit whose answer was lost, and still reports a
 * colleague's change. Each case is asked twice, with the version as it is and with one column
 * altered.
 */
import { expect, it } from 'vitest';
import { isForeign } from './foreign-version';
import type { PendingChange } from './pending-change';

const [SEEN, SINCE] = ['2026-03-02T08:00:00.000Z', '2026-03-02T09:00:00.000Z'];

/**
 * An insert gets no base, so isNewer has no known stamp to compare and accepts the version; the
 * others are compared with SEEN.
 */
const change = (
  operation: PendingChange['operation'],
  data: object,
  fields: Partial<PendingChange> = {},
): PendingChange => ({
  ...{ id: 'a', table: '', operation, timestamp: SINCE, retryCount: 0 },
  ...{ data: { ...data }, ...(operation !== 'insert' && { base: { updated_at: SEEN } }) },
  ...fields,
});

// The server has taken an edit, and its answer was lost.
it.each([
  [
    'on which the deletion lies',
    'trainer_substitutions',
    { reason: 'Ill', notes: 'Until May', status: 'active' },
    change('delete', { notes: 'Until May' }, { earlier: change('update', { reason: 'Ill' }) }),
    { status: 'active', reason: 'Ill', notes: 'Until April' },
  ],
  [
    'of a row that a forced sign-out has taken from the mirror',
    'trainer_substitutions',
    null,
    change('delete', {}, { earlier: change('update', { reason: 'Ill' }) }),
    { reason: 'Ill', notes: 'Until April', status: 'active' },
  ],
  [
    'that has made the row',
    'client_notes',
    { content: 'Knee' },
    change('insert', { content: 'Knee' }, { deleteAfterInsert: true }),
    { content: 'Knee', category: 'general' },
  ],
])("tells an own edit %s from a colleague's", (_, table, stored, live, version) => {
  // The first key of each version has to be a column that isForeign compares in that case. 'Until
  // April' is not reported, because notes is either edited without a base value or not among the
  // known edits.
  const [column = ''] = Object.keys(version);
  const isNews = (fields: object) =>
    isForeign(table, { ...version, ...fields, updated_at: SINCE }, stored, live);
  expect(isNews({})).toBe(false);
  expect(isNews({ [column]: 'theirs' })).toBe(true);
});
