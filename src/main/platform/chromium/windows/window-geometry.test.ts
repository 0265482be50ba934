/*
 * Checks where new windows are placed and how large they may be, on a small screen with a larger
 * one to its right.
 */
import { expect, it } from 'vitest';
import { allowedSize, initialBounds } from './window-geometry';

const laptop = { workArea: { x: 0, y: 24, width: 853, height: 456 } };
const monitor = { workArea: { x: 853, y: 0, width: 1920, height: 1080 } };
const displays = [laptop, monitor];
const size = { width: 500, height: 650 };

// Without a position the window is centred: (853 - 500) / 2 = 176.5 rounds to 177, and a height
// cut to 456 leaves only y = 24. At x = 500 the middle is still on the laptop, whose last fitting
// x is 853 - 500 = 353.
it.each([
  [null, { x: 177, y: 24, width: 500, height: 456 }],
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
  expect(initialBounds({ size, position }, displays)).toEqual(bounds);
});

it('opens each window beside the one before, whole and not on top of an earlier one', () => {
  const { x, y, width, height } = monitor.workArea;
  let beside = { x: 1900, y: 400, width: 800, height: 600 };
  const corners = new Set<string>();
  for (let count = 1; count <= 20; count += 1) {
    // Each result is the next start. The first y wraps: 400 % (1040 - 650 + 1) = 9, plus the step
    // of 40 gives 49.
    beside = initialBounds({ size, position: { beside } }, displays);
    expect(beside).toMatchObject(size);
    expect(Math.min(beside.x - x, beside.y - y)).toBeGreaterThanOrEqual(40);
    expect(beside.x + size.width).toBeLessThanOrEqual(x + width);
    expect(beside.y + size.height).toBeLessThanOrEqual(y + height);
    expect(corners).not.toContain(`${beside.x} ${beside.y}`);
    corners.add(`${beside.x} ${beside.y}`);
  }
});

it.each([
  ['a small screen', 0, true, { width: 800, height: 456 }],
  ['a small screen', 0, false, { width: 500, height: 456 }],
  ['a large one', 900, true, { width: 800, height: 600 }],
  ['a large one', 900, false, { width: 500, height: 650 }],
])('pulled too small on %s (at %i, resizable: %s), becomes %o', (_, x, resizable, allowed) => {
  // The minimum counts only for a resizable window, and is itself cut to the screen: 600 becomes
  // 456 on the laptop.
  const rules = { size, minSize: { width: 800, height: 600 }, resizable };
  expect(allowedSize({ x, y: 40, width: 300, height: 200 }, rules, displays)).toEqual(allowed);
});
