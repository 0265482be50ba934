/*
 * Pins down the edit distance, which must be the same in both directions, and the similarity from
 * 0 to 1 built on it.
 */
import { expect, it } from 'vitest';
import { levenshteinDistance, similarity } from './similarity';

it.each([
  ['cat', 'cats', 1],
  ['abc', 'xyz', 3],
  ['kitten', 'sitting', 3],
  ['', 'press', 5],
  ['anna@mail.test', 'anan@mail.test', 2],
])('counts the edits between %j and %j, either way', (a, b, distance) => {
  expect([levenshteinDistance(a, b), levenshteinDistance(b, a)]).toEqual([distance, distance]);
});

// One edit over the longer length of 4 gives 1 - 1/4 = 0.75; two empty texts give 0, not 1.
it.each([
  ['Hello', '  HELLO ', 1],
  ['cat', 'cats', 0.75],
  ['', '', 0],
  ['', 'press', 0],
])('finds %j and %j alike by %d', (a, b, expected) => {
  expect(similarity(a, b)).toBe(expected);
});
