/** The pillars' figures in the shape that the metric charts draw. */
import type { InsightsBelastungPayload } from '@shared/analytics/belastung';
import type { InsightsRiverezuPayload } from '@shared/analytics/riverezu';
import type { ErholungDay } from '@shared/insights/recovery';
import {
  emptyMetricBand,
  type MetricBand,
  metricBandAt,
  metricMarkerFor,
} from '@shared/metrics/band';
import type { MetricBucket, MetricSeries, MetricTimeframeId } from '@shared/metrics/series';
import { formatDayMonth } from '@/lib/format';
import { scoresByDay } from './erholung';

/**
 * The most labels that an axis gets unless the caller asks for another number.
 */
const TICKS = 6;

/**
 * A bucket for a single figure, so value, min and max coincide. The count is 0 for null and 1
 * otherwise, which keeps a gap apart from a measured zero.
 */
const bucket = (
  day: string,
  value: number | null,
  band: MetricBand = emptyMetricBand(),
): MetricBucket => ({
  x: day,
  label: day,
  end: day,
  value,
  min: value,
  max: value,
  count: value === null ? 0 : 1,
  band,
  marker: metricMarkerFor(value, band),
  goal: null,
  secondaryValue: null,
  secondaryMin: null,
  secondaryMax: null,
});

/** Null without buckets: an axis around nothing would read as zero. */
function seriesOf(
  timeframeId: MetricTimeframeId,
  buckets: readonly MetricBucket[],
): MetricSeries | null {
  // The buckets have to arrive in order of time: the first and the last give the span, and nothing
  // here sorts them.
  const [start, end] = [buckets[0]?.x, buckets.at(-1)?.x];
  if (!start || !end) return null;
  // The latest bucket with a figure, not simply the last one: scores of 70 and then null give 70
  // and the day of the first. If all are null, the current value is null too.
  const current = buckets.findLast(({ value }) => value !== null);
  return {
    timeframeId,
    offset: 0,
    displayStart: start,
    displayEnd: end,
    windowStart: start,
    windowEnd: end,
    prevStart: start,
    prevEnd: end,
    buckets,
    rollingAverage: [],
    periodMean: null,
    head: {
      reference: '',
      referenceValue: null,
      referenceDay: null,
      secondaryValue: null,
      deltaToFirst: null,
      currentValue: current?.value ?? null,
      currentDay: current?.x ?? '',
    },
  };
}

/** Its band is a multiple of each day's chronic load, not the percentile band of a metric. */
export const buildAcuteSeries = ({ acute }: Pick<InsightsBelastungPayload, 'acute'>) =>
  seriesOf(
    'month',
    acute.map(({ day, acuteAu, bandLower: lower, bandUpper: upper, chronicWeeklyAu: centre }) =>
      bucket(day, acuteAu, { ...emptyMetricBand(), lower, upper, centre }),
    ),
  );

export const buildWeekSeries = ({ weeks }: Pick<InsightsBelastungPayload, 'weeks'>) =>
  seriesOf(
    'six_months',
    weeks.map(({ weekStart, totalAu }) => bucket(weekStart, totalAu)),
  );

/**
 * The count comes after the spread so that it replaces the 0 or 1 from bucket: a week scored over
 * seven days counts 7.
 */
export const buildRiverezuWeekSeries = ({ weeks }: Pick<InsightsRiverezuPayload, 'weeks'>) =>
  seriesOf(
    'six_months',
    weeks.map(({ weekStart, score, dayCount }) => ({
      ...bucket(weekStart, score),
      count: dayCount,
    })),
  );

export function buildErholungTrend(series: readonly ErholungDay[]): MetricSeries | null {
  // Built once for the whole series, because a day's band is derived from these scores rather than
  // taken from its row.
  const scores = scoresByDay(series);
  return seriesOf(
    'month',
    series.map(({ day, score }) => bucket(day, score, metricBandAt(scores, day))),
  );
}

export function trendLabelAt(
  { buckets }: MetricSeries,
  index: number,
  ticks = TICKS,
): string | null {
  // With 28 buckets and 6 ticks the step is 28 / 6 rounded up, so 5, and the indexes 0, 5, 10, 15,
  // 20 and 25 get a label. Rounding down would give 4 and a seventh label.
  const step = Math.max(1, Math.ceil(buckets.length / ticks));
  const day = buckets[index]?.x;
  return day && index % step === 0 ? formatDayMonth(day) : null;
}
