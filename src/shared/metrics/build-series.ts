/*
 * Turns one metric's daily values into what a chart of one timeframe needs: buckets, rolling mean,
 * period mean and head. buildMetricSeries first fixes the first and last day, both inclusive, then
 * indexes the values by day, and buildBucket reads that shared index for each bucket. One mean is
 * taken over days and one over bucket totals; the profile decides which becomes the period mean.
 */
import { isFiniteNumber } from '../core/guards';
import { addDays, dayCount, isoMonday } from '../days/civil-day';
import { emptyMetricBand, metricBandAt, metricMarkerFor } from './band';
import { type BucketRange, bucketRanges } from './bucket-ranges';
import { aggregateValues, type ValuesByDay, valuesBetween, valuesByDay } from './day-values';
import { type DrawnProfileId, METRIC_DISPLAY_PROFILES, type MetricDisplayProfile } from './display';
import { metricRollingAverage } from './rolling';
import type { MetricBucket, MetricDayValue, MetricSeries } from './series';
import { seriesHead } from './series-head';
import { type MetricTimeframeId, metricTimeframe } from './timeframes';
import { isWholeDay, wholeDaysOf } from './whole-days';

export interface MetricSeriesInput {
  /** Of the values. Where it is given, a day that still adds up is drawn, but counts in no mean. */
  readonly metricKey?: string;
  /** May reach back beyond the drawn range: the band and the rolling mean use earlier days. */
  readonly daily: readonly MetricDayValue[];
  readonly secondaryDaily?: readonly MetricDayValue[] | undefined;
  readonly profileId: DrawnProfileId;
  readonly timeframeId: MetricTimeframeId;
  /** Weeks to step back; only the week is stepped. */
  readonly offset?: number;
  /** The client's today. */
  readonly anchor: string;
  readonly goalValue?: number | null | undefined;
}

interface BucketSource {
  readonly primary: ValuesByDay;
  readonly secondary: ValuesByDay;
  readonly profile: MetricDisplayProfile;
  readonly goal: number | null;
}

function buildBucket(range: BucketRange, source: BucketSource): MetricBucket {
  const { primary, secondary, profile, goal } = source;
  const values = valuesBetween(primary, range.x, range.end);
  const secondValues = valuesBetween(secondary, range.x, range.end);
  const value = aggregateValues(values, profile.bucketAggregate);
  const band = profile.band ? metricBandAt(primary, range.x) : emptyMetricBand();
  // Above 1 only where the profile scales goals, so that a goal per day can be set against a
  // bucket of several days. A goal of 0 stays 0, and a null goal ignores the factor.
  const goalFactor = profile.goalScales ? dayCount(range.x, range.end) : 1;
  return {
    ...range,
    value,
    count: values.length,
    min: aggregateValues(values, 'min'),
    max: aggregateValues(values, 'max'),
    band,
    marker: metricMarkerFor(value, band),
    goal: goal === null ? null : goal * goalFactor,
    secondaryValue: aggregateValues(secondValues, profile.bucketAggregate),
    secondaryMin: aggregateValues(secondValues, 'min'),
    secondaryMax: aggregateValues(secondValues, 'max'),
  };
}

export function buildMetricSeries(input: MetricSeriesInput): MetricSeries {
  const timeframe = metricTimeframe(input.timeframeId);
  const profile = METRIC_DISPLAY_PROFILES[input.profileId];
  const isWeek = timeframe.id === 'week';
  // A missing offset or NaN becomes 0, a fraction is cut and a negative number is raised to 0, so
  // no week after the anchor's can be chosen: 1.9 gives 1, -2 gives 0.
  const offset = isWeek ? Math.max(0, Math.trunc(input.offset || 0)) : 0;
  // An offset of 2 goes back 14 days from the anchor's Monday. Other timeframes end on the anchor:
  // with 30 days the start lies 29 days earlier, as the anchor counts too.
  const start = isWeek
    ? addDays(isoMonday(input.anchor), -7 * offset)
    : addDays(input.anchor, 1 - timeframe.days);
  const end = addDays(start, timeframe.days - 1);

  const source: BucketSource = {
    primary: valuesByDay(input.daily),
    secondary: valuesByDay(input.secondaryDaily),
    profile,
    goal: isFiniteNumber(input.goalValue) ? input.goalValue : null,
  };
  const buckets = bucketRanges(start, end, timeframe.bucket).map((range) =>
    buildBucket(range, source),
  );
  // The anchor's week may run past the anchor; those days are cut so that the rolling mean doesn't
  // continue into the future.
  const rollingDays =
    profile.rollingAverage && timeframe.bucket === 'day'
      ? buckets.map(({ x }) => x).filter((day) => day <= input.anchor)
      : [];
  const { metricKey = '', anchor } = input;
  const wholeDays = wholeDaysOf(metricKey, source.primary, anchor);
  const meanOfDays = aggregateValues(valuesBetween(wholeDays, start, end), 'mean');
  // The inner `end` is the bucket's own last day and hides the outer one. Empty buckets drop out
  // but a total of 0 stays, so 10, null and 20 average 15.
  const sumsOfBuckets = buckets.flatMap(({ value, end }) =>
    isWholeDay(metricKey, end, anchor) ? (value ?? []) : [],
  );

  return {
    timeframeId: timeframe.id,
    offset,
    displayStart: start,
    displayEnd: end,
    windowStart: start,
    windowEnd: end,
    prevStart: addDays(start, -timeframe.days),
    prevEnd: addDays(start, -1),
    buckets,
    rollingAverage: metricRollingAverage(source.primary, rollingDays),
    periodMean:
      profile.bucketAggregate === 'sum' ? aggregateValues(sumsOfBuckets, 'mean') : meanOfDays,
    head: seriesHead(profile.headReference, buckets, meanOfDays),
  };
}
