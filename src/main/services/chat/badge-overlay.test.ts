/*
 * Samples single pixels of the drawing: digit strokes, the red around them and the clear corner.
 */
import { expect, it } from 'vitest';
import { renderBadgeOverlay } from './badge-overlay';

const [WHITE, RED, CLEAR] = [
  [255, 255, 255, 255],
  [56, 56, 229, 255],
  [0, 0, 0, 0],
];

it.each([
  [9, 0, 0, CLEAR],
  [9, 10, 6, WHITE],
  [9, 9, 6, RED],
  [9, 21, 25, WHITE],
  [9, 22, 25, RED],
  [25, 6, 9, WHITE],
  [25, 16, 15, RED],
  [25, 18, 15, WHITE],
  [25, 18, 9, RED],
])('draws %i with its pixel (%i, %i) in place', (count, x, y, colour) => {
  // Pixel (10, 6) starts at byte (6 * 32 + 10) * 4 = 808.
  const start = (y * 32 + x) * 4;
  expect([...renderBadgeOverlay(count).pixels.slice(start, start + 4)]).toEqual(colour);
});
