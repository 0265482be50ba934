/*
 * Runs the same queries under several answers of health admission and expects the same rows and
 * total each time, so the way a page is read must not show in its result. The read without a count
 * is held against the items of the page. A second test asks for a table in which nothing was
 * stored.
 */
import type { PageQuery } from '@shared/mirror/page-query';
import { expect, it } from 'vitest';
import { eachTestStore } from '../testing/each-test-store';
import { SdkAnalyticsPersistenceAdapter } from './analytics-persistence';

const held = eachTestStore();
/**
 * Takes a single digit: a larger number would make the last group longer than twelve characters.
 */
const uuid = (n: number): string => `00000000-0000-4000-8000-00000000000${n}`;

/** Every way that health admission may leave open to the database. */
const CERTIFICATES = [
  { page: true, filter: true },
  { page: false, filter: true },
  { page: false, filter: false },
];

// Each case gives the expected notes and the total before paging. Client 8 has live rows 1 and 3;
// with no direction given the highest value comes first, so a limit of 1 leaves '3' of 2.
it.each<[string, PageQuery, readonly string[], number]>([
  [
    'a page of one client',
    {
      filters: [{ field: 'user_id', type: 'text', op: 'eq', value: uuid(8) }],
      orderBy: 'value_number',
      limit: 1,
    },
    ['3'],
    2,
  ],
  ['a page behind the last row', { offset: 10 }, [], 4],
  [
    'no deleted rows, asked for or not',
    { filters: [{ field: 'deleted_at', type: 'date', op: 'isNotNull' }] },
    [],
    0,
  ],
])('reads %s the same way under every consent', async (_, query, notes, total) => {
  held.store.bindOwner(uuid(9));
  held.store.storeRows('metric_entries', [
    { id: uuid(1), user_id: uuid(8), value_number: 1, notes: '1' },
    { id: uuid(2), user_id: uuid(7), value_number: 2, notes: '2' },
    { id: uuid(3), user_id: uuid(8), value_number: 3, notes: '3' },
    { id: uuid(4), user_id: uuid(7), value_number: 4, notes: '4' },
    {
      id: uuid(5),
      user_id: uuid(8),
      value_number: 5,
      notes: '5',
      deleted_at: '2026-01-01T00:00:00Z',
    },
  ]);
  const reads = new SdkAnalyticsPersistenceAdapter(held.store);
  for (const can of CERTIFICATES) {
    // The row callbacks return each row unchanged, so the expected result is the same in every
    // round and only the last two answers vary.
    held.store.setHealthAdmission(
      (_table, row) => row,
      () => (_table, row) => row,
      () => can.page,
      () => can.filter,
    );
    const page = await reads.genericGetPageAdvanced('metric_entries', query);
    expect([page.items.map((row) => row.notes), page.total]).toEqual([notes, total]);
    expect(await reads.genericGetRowsAdvanced('metric_entries', query)).toEqual(page.items);
  }
});

// Nothing is stored first: the reads have to give empty results or null instead of throwing.
it('treats a table that was never synced as an empty one', async () => {
  const reads = new SdkAnalyticsPersistenceAdapter(held.store);
  const filters = [{ field: 'user_id', type: 'text', op: 'eq', value: 'x' }] as const;
  expect(await reads.genericGetPageAdvanced('metric_entries', { filters })).toEqual({
    items: [],
    total: 0,
  });
  expect(await reads.genericGetRowsAdvanced('metric_entries', { filters })).toEqual([]);
  expect(await reads.genericGet('metric_entries', 'x')).toBeNull();
});
