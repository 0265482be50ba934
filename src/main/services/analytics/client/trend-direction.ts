import type { TrendDirection } from '@shared/analytics/client-analytics';
import { ROUNDING } from '@shared/core/numbers';

/** The direction of a number. A change of up to `tolerance` of the earlier value counts as none. */
export function directionOf(current: number, previous: number, tolerance = 0.05): TrendDirection {
  if (Math.abs(current - previous) <= (tolerance + ROUNDING) * Math.abs(previous)) return 'stable';
  return current > previous ? 'improving' : 'declining';
}
