import { expect, it } from 'vitest';
import { allowedSize, initialBounds } from './window-geometry';

const laptop = { workArea: { x: 0, y: 24, width: 853, height: 456 } };
const monitor = { workArea: { x: 853, y: 0, width: 1920, height: 1080 } };
const displays = [laptop, monitor];
const size = { width: 500, height: 650 };

it.each([
  ['center', { x: 177, y: 24, width: 500, height: 456 }],
  [undefined, { width: 500, height: 456 }],
  [
    { x: 900, y: 40 },
    { x: 900, y: 40, ...size },
  ],
  // As it was left on a larger screen that isn't connected any more.
  [
    { x: 500, y: 90 },
    { x: 353, y: 24, width: 500, height: 456 },
  ],
  [
    { x: -3000, y: 90 },
    { x: 0, y: 24, width: 500, height: 456 },
  ],
] as const)('opens at %o no larger than the screen', (position, bounds) => {
  expect(initialBounds({ size, ...(position && { position }) }, displays)).toEqual(bounds);
});

it.each([
  ['a small screen', 0, true, { width: 800, height: 456 }],
  ['a small screen', 0, false, { width: 500, height: 456 }],
  ['a large one', 900, true, { width: 800, height: 600 }],
  ['a large one', 900, false, { width: 500, height: 650 }],
])('pulled too small on %s (at %i, resizable: %s), becomes %o', (_, x, resizable, allowed) => {
  const rules = { size, minSize: { width: 800, height: 600 }, resizable };
  expect(allowedSize({ x, y: 40, width: 300, height: 200 }, rules, displays)).toEqual(allowed);
});
