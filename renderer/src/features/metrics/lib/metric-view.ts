import type { MetricDetailResult } from '@shared/activity/metric-detail';
import { buildMetricSeries } from '@shared/metrics/build-series';
import { METRIC_DISPLAY_PROFILES } from '@shared/metrics/display';
import { metricPeriodSummary, metricPreviousOnBuckets } from '@shared/metrics/period-summary';
import { metricRollingRange } from '@shared/metrics/rolling';
import type {
  MetricBucket,
  MetricDayValue,
  MetricSeries,
  MetricTimeframeId,
} from '@shared/metrics/series';
import { metricTimeframe } from '@shared/metrics/timeframes';
import { isWholeDay } from '@shared/metrics/whole-days';
import { formatAs } from '@shared/text/format-date';
import type { SleepNight } from '@/components/charts';
import { formatDayShort } from '@/lib/period-captions';
import { bucketIndexForDay, subjectKeyFor } from './metric-detail-model';
import { sleepNightsFrom, withNightsOfOneDevice } from './sleep-page';

export interface MetricQuestion {
  /** The key on show, in any spelling. */
  readonly metricKey: string;
  readonly timeframeId: MetricTimeframeId;
  readonly offset: number;
  readonly goalValue: number | null;
}

export type MetricView = NonNullable<ReturnType<typeof buildMetricView>>;

/**
 * A week or a month takes its own extremes: the seven days up to its first would miss its mean. Days
 * before the drawn ones would only stretch the axis.
 */
const envelopeOf = (daily: readonly MetricDayValue[], series: MetricSeries) =>
  metricTimeframe(series.timeframeId).bucket === 'day'
    ? metricRollingRange(daily).filter(({ x }) => x >= series.displayStart)
    : series.buckets.flatMap(({ x, min, max }) =>
        min === null || max === null ? [] : { x, lower: min, upper: max },
      );

/** From half a year on, a bar stands for the sleep alone, as the figures above it do. */
const nightsOf = (keys: MetricDetailResult['keys'], series: MetricSeries): SleepNight[] =>
  sleepNightsFrom(keys, series.buckets).map((night, index) => {
    const asleep = series.buckets[index]?.value ?? null;
    return metricTimeframe(series.timeframeId).bucket === 'day' || asleep === null
      ? night
      : { ...night, minutes: {}, unstagedMinutes: asleep };
  });

/** Every figure of a metric page, computed once per result. Null when there is nothing to draw. */
export function buildMetricView(detail: MetricDetailResult, question: MetricQuestion) {
  const data = { ...detail, keys: withNightsOfOneDevice(detail.keys, detail.timeZone) };
  const { profileId, keys, today } = data;
  const seriesOf = (key: string | null) => keys.find(({ metricKey }) => metricKey === key);
  const subject = seriesOf(subjectKeyFor(question.metricKey)) ?? seriesOf(data.primaryKey);
  if (!subject || data.withheld || !profileId || profileId === 'none') return null;

  const { daily, metricKey } = subject;
  const wholeDays = daily.filter(({ day }) => isWholeDay(metricKey, day, today));
  const secondary = seriesOf(data.secondaryKey);
  const range = { ...question, metricKey, profileId, anchor: today };
  const series = buildMetricSeries({ ...range, daily, secondaryDaily: secondary?.daily });
  const comparesByLine = profileId === 'P0' || profileId === 'P1';
  return {
    data,
    profileId,
    profile: METRIC_DISPLAY_PROFILES[profileId],
    subject,
    secondary,
    series,
    secondaryPeriodMean:
      secondary && buildMetricSeries({ ...range, daily: secondary.daily }).periodMean,
    todayIndex: bucketIndexForDay(series.buckets, today),
    summary: metricPeriodSummary(wholeDays, series, profileId),
    previous: comparesByLine ? metricPreviousOnBuckets(daily, series, profileId) : [],
    envelope: profileId === 'P1' ? envelopeOf(daily, series) : [],
    nights: profileId === 'P4' ? nightsOf(keys, series) : [],
  };
}

/** The axis captions of a series' buckets. */
export function bucketLabels(
  buckets: readonly MetricBucket[],
  timeframeId: MetricTimeframeId,
  locale: string,
): string[] {
  const nameOf = formatAs(timeframeId === 'week' ? 'weekday' : 'shortMonth', locale);
  return buckets.map(({ x, label }) => {
    if (timeframeId === 'month') return formatDayShort(x, locale);
    if (timeframeId === 'six_months') return label.slice(5).replace('W', 'KW ');
    return nameOf(x);
  });
}
