import type { TrendDirection } from '@shared/analytics/client-analytics';

/** Far below any change that matters, far above what binary fractions get wrong. */
const ROUNDING = 1e-9;

/** The direction of a number. A change of up to `tolerance` of the earlier value counts as none. */
export function directionOf(current: number, previous: number, tolerance = 0.05): TrendDirection {
  if (Math.abs(current - previous) <= (tolerance + ROUNDING) * Math.abs(previous)) return 'stable';
  return current > previous ? 'improving' : 'declining';
}
