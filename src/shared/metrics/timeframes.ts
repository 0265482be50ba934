/** The ranges of a metric page, shortest first. `bucket` is what one column of the chart covers. */
export const METRIC_TIMEFRAMES = [
  { id: 'week', days: 7, bucket: 'day' },
  { id: 'month', days: 30, bucket: 'day' },
  { id: 'six_months', days: 182, bucket: 'week' },
  { id: 'year', days: 365, bucket: 'month' },
] as const;

export type MetricTimeframe = (typeof METRIC_TIMEFRAMES)[number];
export type MetricTimeframeId = MetricTimeframe['id'];

export const METRIC_TIMEFRAME_IDS: readonly MetricTimeframeId[] = METRIC_TIMEFRAMES.map(
  ({ id }) => id,
);

const [, MONTH] = METRIC_TIMEFRAMES;

/** An unknown id, such as one from a stored tab, falls back to the month. */
export const metricTimeframe = (id: string): MetricTimeframe =>
  METRIC_TIMEFRAMES.find((timeframe) => timeframe.id === id) ?? MONTH;
