/*
 * Checks where a task's bar lies in a window of ten days from 11 March 2024, so that one day is 10
 * percent of the width.
 */
import { expect, it } from 'vitest';
import { computeBarPosition } from './timeline';

const march = (day: number | null) => (day === null ? null : new Date(Date.UTC(2024, 2, day)));

it.each([
  ['only a due day', null, 16, { left: 50, width: 2 }],
  ['a start before the window', 1, 13, { left: 0, width: 20 }],
  ['an end before the window', 1, 10, null],
  ["a start at the window's end", 21, 25, null],
  ['no dates', null, null, null],
])('places a task with %s', (_, start, end, bar) => {
  expect(computeBarPosition(march(start), march(end), new Date('2024-03-11'), 10)).toEqual(bar);
});
