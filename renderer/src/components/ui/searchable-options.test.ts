/*
 * Checks which options a search term finds and how options are sorted under their groups,
 * including terms and groups that match nothing.
 */
import { expect, it } from 'vitest';
import { groupSearchableOptions, matchesSearchTerm } from './searchable-options';

const option = (value: string, group?: string) => ({ value, label: value.toUpperCase(), group });

// In turn: outer spaces and another case, no term at all, the key, the hint, and a miss.
it.each([
  ['  Knee ', true],
  ['', true],
  ['joint_1', true],
  ['soon', true],
  ['back', false],
])('"%s" finds the option: %s', (term, found) => {
  const entry = { value: 'joint_1', label: 'Sore knee', hint: 'Coming soon' };
  expect(matchesSearchTerm(entry, term)).toBe(found);
});

it('finds a person by name, not by the letters of an id', () => {
  // The id contains "be" and the name does not, so a match could come only from the id.
  const antje = { value: '0be1f7a2-52f4-4c1b-9d0e-6f3a2b1c4d5e', label: 'Antje' };
  expect(matchesSearchTerm(antje, 'be')).toBe(false);
});

it('groups in the order of the groups, and what has none comes last without a heading', () => {
  const groups = [
    { key: 'b', label: 'B' },
    { key: 'empty', label: 'Empty' },
    { key: 'a', label: 'A' },
  ];
  // Option 4 names an unknown group and joins option 2, which has none; both keep their order.
  const options = [option('1', 'a'), option('2'), option('3', 'b'), option('4', 'gone')];
  const buckets = groupSearchableOptions(options, groups);
  expect(buckets.map(({ label, options: own }) => [label, own.map(({ value }) => value)])).toEqual([
    ['B', ['3']],
    ['A', ['1']],
    ['', ['2', '4']],
  ]);
  // Without options, even the bucket without a heading is dropped.
  expect(groupSearchableOptions([], groups)).toEqual([]);
  expect(groupSearchableOptions([])).toEqual([]);
});
