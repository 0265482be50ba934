import { finiteOrNull } from '@shared/core/numbers';
import { dailyAggFor, metricUnitFor } from '@shared/metrics/catalogue';
import { bareMetricKey } from '@shared/metrics/keys';
import { formatHoursMinutes } from '@shared/text/clock-text';
import { NO_VALUE, type NumberValue } from './numbers';
import { formatDistanceMeters, formatMetricValue, stepFor, type UnitSystem } from './units';

/** The step of a number field for this metric: nobody logs half a step. */
export const metricStepFor = (key: string, unit = metricUnitFor(key)): 1 | 'any' =>
  !unit && dailyAggFor(key) === 'sum' ? 1 : stepFor(unit);

/** A health metric's value as people read it; `unit` is that of a metric which the catalogue lacks. */
export function formatHealthMetricValue(
  key: string,
  value: NumberValue,
  unit?: string | null,
  system?: UnitSystem,
  locale?: string,
): string {
  const number = finiteOrNull(value);
  if (number === null) return NO_VALUE;
  const own = metricUnitFor(key);
  if (own === 'min' && bareMetricKey(key).startsWith('sleep_')) return formatHoursMinutes(number);
  // Of a company's own metric, metres may be those of a jump.
  if (own === 'm') return formatDistanceMeters(number, system, locale);
  if (own === 'km') return formatDistanceMeters(number * 1000, system, locale);
  const known = own ?? unit;
  const digits = metricStepFor(key, known) === 1 ? 0 : 1;
  return formatMetricValue(number, known, digits, NO_VALUE, system, locale);
}
