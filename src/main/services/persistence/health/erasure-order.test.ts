/*
 * Checks healthIntentAfterCutoff for the scope body and a required epoch of 2, one case per row:
 * time, captured epochs, cutoff, expected answer.
 */
import { expect, it } from 'vitest';
import { healthIntentAfterCutoff } from './erasure-order';

// 14:00+02:00 equals the cutoff, so it isn't later; an unparsable time becomes NaN, which compares
// false.
it.each<[string | number, Record<string, number>, string | undefined, boolean]>([
  ['2024-05-01T12:00:01+00:00', { body: 2 }, '2024-05-01T12:00:00Z', true],
  ['2024-05-01T14:00:00+02:00', { body: 2 }, '2024-05-01T12:00:00Z', false],
  [Date.parse('2024-05-01T12:00:01Z'), { body: 2 }, '2024-05-01T12:00:00Z', true],
  ['2024-05-01T12:00:01Z', { body: 1 }, '2024-05-01T12:00:00Z', false],
  ['2024-05-01T12:00:01Z', { body: 2 }, undefined, false],
  ['no time', { body: 2 }, '2024-05-01T12:00:00Z', false],
])(
  'a change of %s under %j, cutoff %s, came after the erasure: %s',
  (time, captured, cutoff, is) => {
    expect(healthIntentAfterCutoff(time, captured, 'body', 2, cutoff)).toBe(is);
  },
);
