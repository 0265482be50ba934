import { expect, it } from 'vitest';
import { CHART_COLORS } from '@/styles/chart-colors.generated';
import { rampStep, seriesColor } from './chart-colors';

// With seven series colours, 8 % 7 gives 1. On the ramp, -1 finds nothing and falls back to the
// first step.
it('has a colour for every index: series start over, ramps hold their ends', () => {
  const { dark } = CHART_COLORS;
  expect(seriesColor(dark, 8)).toBe(dark.series[1]);
  expect([-1, 1, 9].map((index) => rampStep(['a', 'b', 'c'], index))).toEqual(['a', 'b', 'c']);
});
