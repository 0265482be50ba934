import { addDays, daysBetween } from '../days/civil-day';
import { aggregateValues, valuesBetween, valuesByDay } from './day-values';
import { type DrawnProfileId, METRIC_DISPLAY_PROFILES } from './display';
import type { MetricDayValue, MetricSeries } from './series';

/** A period without any value is null: no baseline, not a zero. */
export interface MetricPeriodSummary {
  readonly current: number | null;
  readonly previous: number | null;
  readonly delta: number | null;
}

/**
 * Compares a series' window with the period before it. Daily totals are compared by their mean:
 * by their sum, every running week would look like a fall.
 */
export function metricPeriodSummary(
  daily: readonly MetricDayValue[],
  series: MetricSeries,
  profileId: DrawnProfileId,
): MetricPeriodSummary {
  const byDay = valuesByDay(daily);
  const how = METRIC_DISPLAY_PROFILES[profileId].bucketAggregate === 'max' ? 'max' : 'mean';
  const current = aggregateValues(valuesBetween(byDay, series.windowStart, series.windowEnd), how);
  const previous = aggregateValues(valuesBetween(byDay, series.prevStart, series.prevEnd), how);
  const delta = current === null || previous === null ? null : current - previous;
  return { current, previous, delta };
}

/** The previous period on the series' own axis: one value per bucket, null where it has none. */
export function metricPreviousOnBuckets(
  daily: readonly MetricDayValue[],
  series: MetricSeries,
  profileId: DrawnProfileId,
): (number | null)[] {
  const byDay = valuesByDay(daily);
  const { bucketAggregate } = METRIC_DISPLAY_PROFILES[profileId];
  const shift = daysBetween(series.windowStart, series.prevStart);
  return series.buckets.map(({ x, end }) =>
    aggregateValues(valuesBetween(byDay, addDays(x, shift), addDays(end, shift)), bucketAggregate),
  );
}
