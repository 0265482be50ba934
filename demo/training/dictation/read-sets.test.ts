import { expect, it } from 'vitest';
import { readSets } from './read-sets';

it.each([
  ['2x1000 m Pause 120 s', { distance_m: 1000, rest_seconds: 120, duration_seconds: null }],
  ['2 x 400 m, 90 sec rest', { distance_m: 400, rest_seconds: 90, duration_seconds: null }],
  ['2 sets of 5 225 lbs', { reps: 5, weight_kg: expect.closeTo(102.06) }],
  ['2x3 miles', { reps: null, distance_m: expect.closeTo(4828.03) }],
])('tells the rest of "%s" from its distance', (spoken, set) => {
  expect(readSets(spoken)).toMatchObject([set, set]);
});
