/*
 * Checks that edits, additions and removals made here survive a merge with a colleague's version
 * of the same list.
 */
import { expect, it } from 'vitest';
import { mergeItems } from './merge-items';

/**
 * `by` is '*' on an item edited or added here, so `b*` in a result means that this side's version
 * was kept.
 */
const item = (id: string, by = '') => ({ id, by });
const list = (ids: string) => [...ids].map((id) => item(id));

it.each([
  ['an edit', [item('a'), item('b', '*'), item('c')], 'nbc', 'n b* c'],
  ['an edit of what was removed there', [item('a'), item('b', '*'), item('c')], 'ac', 'a c b*'],
  ['an addition', [...list('abc'), item('x', '*')], 'cban', 'a b c x* n'],
  ['a removal', list('ac'), 'abcn', 'a c n'],
  ['an edit where all ids are new', [item('a'), item('b', '*'), item('c')], '123', 'a b* c'],
])('merges %s with what a colleague changed', (_, own, latest, expected) => {
  const merged = mergeItems(own, list('abc'), list(latest));
  expect(merged.map(({ id, by }) => id + by).join(' ')).toBe(expected);
});
