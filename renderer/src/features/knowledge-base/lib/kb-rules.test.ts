/*
 * Checks the rules for numbering siblings and for choosing a title, on plain objects without
 * rendering. The reorder test watches the update callback to see exactly which rows are written.
 */
import { expect, it, vi } from 'vitest';
import { nextSortOrder, persistKBReorder } from './kb-order';
import { kbTitle } from './kb-rows';

/**
 * The ids follow the starting positions: `siblings(0, 5)` gives r0 with 0 and r1 with 5.
 */
const siblings = (...orders: number[]) =>
  orders.map((sort_order, index) => ({ id: `r${index}`, sort_order }));

// Each case has a different reason: an empty list starts at 0, three equal numbers are outdone by
// the count of 3, and after a gap the highest number plus one gives 6.
it.each([
  [[], 0],
  [[0, 0, 0], 3],
  [[0, 5], 6],
])('puts a new row after %j at %i', (orders, next) => {
  expect(nextSortOrder(siblings(...orders))).toBe(next);
});

it('writes only the rows whose place a move changes', async () => {
  const update = vi.fn();
  // Moving r2 to place 1 gives r0, r2, r1, r3. Only places 1 and 2 now disagree with the stored
  // numbers, so r0 and r3 are not written.
  await persistKBReorder(siblings(0, 1, 2, 3), 2, 1, update);
  expect(update.mock.calls).toEqual([
    ['r2', { sort_order: 1 }],
    ['r1', { sort_order: 2 }],
  ]);
});

it('shows an English title only in English, and only where there is one', () => {
  // The German entry "Alt" differs from the stored title on purpose of the check: it must not show
  // up in either language.
  const row = { id: 'a', sort_order: 0, title: 'Schlaf', j_title_i18n: { en: 'Sleep', de: 'Alt' } };
  expect([
    kbTitle(row, 'en'),
    kbTitle(row, 'de'),
    kbTitle({ ...row, j_title_i18n: null }, 'en'),
  ]).toEqual(['Sleep', 'Schlaf', 'Schlaf']);
});
