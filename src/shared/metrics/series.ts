import type { MetricBand, MetricMarker } from './band';
import type { MetricTimeframeId } from './timeframes';

export type { MetricTimeframeId };

/** One day of a metric, in the client's time zone and the metric's stored unit. */
export interface MetricDayValue {
  readonly day: string;
  readonly value: number;
}

/** One column of a chart: a day, a week or a month. */
export interface MetricBucket {
  /** The first day; identifies the column. */
  readonly x: string;
  /** `2026-08-26`, `2026-W35` or `2026-08`. An identifier, not an axis caption. */
  readonly label: string;
  /** The last day. */
  readonly end: string;
  /** Null is a gap, never zero. */
  readonly value: number | null;
  /** How many of the days have a value. */
  readonly count: number;
  readonly min: number | null;
  readonly max: number | null;
  readonly band: MetricBand;
  readonly marker: MetricMarker;
  /** Already scaled to the bucket. */
  readonly goal: number | null;
  /** The second value of a pair, such as the diastolic pressure. */
  readonly secondaryValue: number | null;
  readonly secondaryMin: number | null;
  readonly secondaryMax: number | null;
}

export interface MetricPoint {
  readonly x: string;
  readonly value: number;
}

/** The lowest and highest value of the seven days that end on `x`. */
export interface MetricRollingRangePoint {
  readonly x: string;
  readonly lower: number;
  readonly upper: number;
}

/** The figure beside the current value; the suffix of its label's translation key. */
export type MetricHeadReference = 'period_mean' | 'first' | 'band_centre' | 'best';

/** The figures above the chart. */
export interface MetricSeriesHead {
  /** Empty in a series that has no page head. */
  readonly reference: MetricHeadReference | '';
  readonly referenceValue: number | null;
  /** Set where the reference is the value of one day. */
  readonly referenceDay: string | null;
  readonly secondaryValue: number | null;
  readonly currentValue: number | null;
  /** Empty without a current value. */
  readonly currentDay: string;
  readonly deltaToFirst: number | null;
}

/** What every metric chart draws. All days are inclusive `YYYY-MM-DD` keys. */
export interface MetricSeries {
  readonly timeframeId: MetricTimeframeId;
  /** Weeks stepped back; 0 in the other timeframes. */
  readonly offset: number;
  /** The drawn axis. */
  readonly displayStart: string;
  readonly displayEnd: string;
  /** The period that the head and the comparison describe. */
  readonly windowStart: string;
  readonly windowEnd: string;
  /** The equally long period before it. */
  readonly prevStart: string;
  readonly prevEnd: string;
  /** Oldest first. */
  readonly buckets: readonly MetricBucket[];
  /** The seven-day mean; empty where the profile draws none. */
  readonly rollingAverage: readonly MetricPoint[];
  /** The mean of the days; of the bucket values where these are sums, so that it fits their axis. */
  readonly periodMean: number | null;
  readonly head: MetricSeriesHead;
}
