/** The rules of a metric page's range, head and goal line. */
import type { TimeframePreset, TimeframeSelection } from '@shared/days/timeframe';
import { METRIC_BAND_RULE, type MetricBand, metricBandPlacement } from '@shared/metrics/band';
import { canonicalMetricKey } from '@shared/metrics/keys';
import { metricPageFor } from '@shared/metrics/pages';
import type { MetricBucket, MetricTimeframeId } from '@shared/metrics/series';

const OPENING_TIMEFRAMES: Partial<Record<TimeframePreset, MetricTimeframeId>> = {
  '7d': 'week',
  '4w': 'month',
  '3m': 'six_months',
};

export const timeframeFromSelection = (selection: TimeframeSelection | null): MetricTimeframeId =>
  (selection && OPENING_TIMEFRAMES[selection.preset]) ?? 'month';

export const timeframeHasArrows = (id: MetricTimeframeId): boolean => id === 'week';

/** A positive delta steps back; the current week is the limit. */
export const stepOffset = (offset: number, delta: number): number => Math.max(0, offset + delta);

export const isCycleMetricKey = (key: string): boolean =>
  canonicalMetricKey(key).startsWith('cycle.');

/** Cycle data has a consent gate of its own and never opens a metric page. */
export const routeForMetricKey = (key: string): 'cycle' | 'metric' =>
  isCycleMetricKey(key) ? 'cycle' : 'metric';

/** The canonical key that a page draws: each circumference its own, else the page's primary key. */
export function subjectKeyFor(key: string): string {
  const page = metricPageFor(key);
  return page && page.id !== 'body_measurements' ? page.primaryKey : canonicalMetricKey(key);
}

export function bucketIndexForDay(buckets: readonly MetricBucket[], day: string): number | null {
  const index = buckets.findIndex(({ x, end }) => x <= day && day <= end);
  return index < 0 ? null : index;
}

export const currentBandOf = (buckets: readonly MetricBucket[]): MetricBand | null =>
  buckets.findLast(({ value }) => value !== null)?.band ?? null;

export type BandChip =
  | { readonly kind: 'none' }
  | { readonly kind: 'calibrating'; readonly missing: number }
  | { readonly kind: 'above' | 'inside' | 'below'; readonly lower: number; readonly upper: number };

export function bandChipFor(value: number | null, band: MetricBand | null): BandChip {
  if (!band) return { kind: 'none' };
  const { lower, upper, valuesUsed } = band;
  if (lower === null || upper === null) {
    return { kind: 'calibrating', missing: METRIC_BAND_RULE.minValues - valuesUsed };
  }
  return { kind: metricBandPlacement(value, band) ?? 'inside', lower, upper };
}
