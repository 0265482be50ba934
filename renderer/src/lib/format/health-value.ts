import { finiteOrNull } from '@shared/core/numbers';
import { dailyAggFor, metricUnitFor } from '@shared/metrics/catalogue';
import { bareMetricKey } from '@shared/metrics/keys';
import { formatHoursMinutes } from '@shared/text/clock-text';
import { formatUpTo, NO_VALUE, type NumberValue } from './numbers';
import { formatDistanceMeters, formatMetricValue, type UnitSystem } from './units';

/** Nobody logs half a step. */
const isCount = (key: string, unit: string): boolean => unit === '' && dailyAggFor(key) === 'sum';

/** A health metric's value as people read it; the key decides the form, and the unit if none is given. */
export function formatHealthMetricValue(
  key: string,
  value: NumberValue,
  unit?: string | null,
  system?: UnitSystem,
  locale?: string,
): string {
  const number = finiteOrNull(value);
  if (number === null) return NO_VALUE;
  const known = unit || metricUnitFor(key) || '';
  if (known === 'min' && bareMetricKey(key).startsWith('sleep_')) return formatHoursMinutes(number);
  if (known === 'm') return formatDistanceMeters(number, system, locale);
  if (known === 'km') return formatDistanceMeters(number * 1000, system, locale);
  if (isCount(key, known)) return formatUpTo(number, 0, locale);
  return formatMetricValue(number, known, 1, NO_VALUE, system, locale);
}
