/*
 * Pins down the plot's measures and the spacing of its axis labels with worked numbers.
 */
import { expect, it } from 'vitest';
import { axisLabelEvery, chartLayout } from './chart-geometry';

// The side padding takes 50, so 640 leaves 590; a width of 10 still leaves 1. A single point sits
// at the left edge, 40.
it.each([
  [640, 5, { svgW: 640, chartW: 590, lastX: 630 }],
  [640, 1, { svgW: 640, chartW: 590, lastX: 40 }],
  [10, 2, { svgW: 51, chartW: 1, lastX: 41 }],
])('lays out a width of %d with %d points', (containerWidth, pointCount, expected) => {
  const padding = { left: 40, right: 10, top: 10, bottom: 30 };
  const { svgW, svgH, chartW, toX } = chartLayout({
    containerWidth,
    pointCount,
    padding,
    height: 160,
  });
  expect({ svgW, svgH, chartW, lastX: toX(pointCount - 1) }).toEqual({ ...expected, svgH: 200 });
});

// At a step of 2, 28 points fill the required 56.
it.each([
  [7, 40, 7],
  [7, 2, 28],
  [0, 10, 6],
  [7.9, 0, 7],
])('labels a base of %d at a step of %d every %d points', (base, step, every) => {
  expect(axisLabelEvery(base, step, 56)).toBe(every);
});
