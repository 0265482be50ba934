/*
 * Reduces a client's progress trends to the values, label and last day needed to show them, for
 * one category at a time. Trends with fewer than two points are dropped before either exported
 * function picks.
 */
import type { ClientAnalytics, ProgressCategory } from '@shared/analytics/client-analytics';
import {
  isWellnessMetricKey,
  type MetricLabelResolver,
  progressTrendLabel,
} from '@/lib/labels/metric-label';

export interface TrendPick {
  readonly metricKey: string;
  readonly label: string;
  /** Oldest first; at least two. */
  readonly values: readonly number[];
  /** Of the last value. */
  readonly day: string;
}

const picksOf = (
  { progress }: ClientAnalytics,
  category: ProgressCategory,
  resolve: MetricLabelResolver,
): TrendPick[] =>
  progress.trends
    .filter((trend) => trend.category === category && trend.history.length >= 2)
    .map((trend) => ({
      metricKey: trend.metricKey,
      label: progressTrendLabel(trend, resolve),
      values: trend.history.map(({ value }) => value),
      day: trend.lastUpdated.slice(0, 10),
    }));

export const pickTrendByCategory = (...args: Parameters<typeof picksOf>): TrendPick | null =>
  picksOf(...args)[0] ?? null;

/**
 * Known wellness keys go first, and the stable sort keeps the given order within each group.
 * Sorting must precede the cut to four, or other metrics could take their places.
 */
export function pickWellnessTrends(analytics: ClientAnalytics, resolve: MetricLabelResolver) {
  const rank = ({ metricKey }: TrendPick) => (isWellnessMetricKey(metricKey) ? 0 : 1);
  return picksOf(analytics, 'wellness', resolve)
    .sort((a, b) => rank(a) - rank(b))
    .slice(0, 4);
}
