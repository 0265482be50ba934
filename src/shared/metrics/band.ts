import { addDays, eachDay } from '../days/civil-day';

/** The personal band of a day: what is usual for this one person, from the days before. */
export const METRIC_BAND_RULE = {
  windowDays: 28,
  minValues: 10,
  lowerPct: 20,
  upperPct: 80,
} as const;

/** Bounds and centre are null while there are too few values. */
export interface MetricBand {
  readonly lower: number | null;
  readonly upper: number | null;
  readonly centre: number | null;
  /** Days of the window with a value, and without one. */
  readonly valuesUsed: number;
  readonly missingCount: number;
}

const NO_BOUNDS = { lower: null, upper: null, centre: null } as const;

export const emptyMetricBand = (): MetricBand => ({ ...NO_BOUNDS, valuesUsed: 0, missingCount: 0 });

/** A percentile of values in ascending order, interpolated between the closest ranks. */
export function metricPercentile(ascending: readonly number[], percent: number): number | null {
  const rank = (percent / 100) * (ascending.length - 1);
  const below = ascending[Math.floor(rank)];
  const above = ascending[Math.ceil(rank)];
  if (below === undefined || above === undefined) return null;
  return below + (above - below) * (rank - Math.floor(rank));
}

/** The band of a day, which never counts towards it itself. */
export function metricBandAt(byDay: ReadonlyMap<string, number | null>, day: string): MetricBand {
  const { windowDays, minValues, lowerPct, upperPct } = METRIC_BAND_RULE;
  const values = eachDay(addDays(day, -windowDays), addDays(day, -1))
    .map((earlier) => byDay.get(earlier))
    .filter((value) => typeof value === 'number')
    .sort((a, b) => a - b);
  const bounds =
    values.length < minValues
      ? NO_BOUNDS
      : {
          lower: metricPercentile(values, lowerPct),
          upper: metricPercentile(values, upperPct),
          centre: metricPercentile(values, 50),
        };
  return { ...bounds, valuesUsed: values.length, missingCount: windowDays - values.length };
}

export type MetricMarker = 'circle' | 'square';

export const METRIC_MARKER_INSIDE_BAND: MetricMarker = 'circle';
export const METRIC_MARKER_OUTSIDE_BAND: MetricMarker = 'square';
export const METRIC_MARKER_NO_BAND: MetricMarker = 'circle';

/** Where a value is; a value on a bound is inside. Null without a value or without a band. */
export function metricBandPlacement(
  value: number | null,
  { lower, upper }: MetricBand,
): 'above' | 'inside' | 'below' | null {
  if (value === null || lower === null || upper === null) return null;
  if (value > upper) return 'above';
  return value < lower ? 'below' : 'inside';
}

export function metricMarkerFor(value: number | null, band: MetricBand): MetricMarker {
  const placement = metricBandPlacement(value, band);
  if (placement === null) return METRIC_MARKER_NO_BAND;
  return placement === 'inside' ? METRIC_MARKER_INSIDE_BAND : METRIC_MARKER_OUTSIDE_BAND;
}

/** Days with a value that the band still needs; 0 where there is nothing to count towards. */
export function metricDaysUntilBand({ lower, valuesUsed, missingCount }: MetricBand): number {
  const isEmpty = valuesUsed === 0 && missingCount === 0;
  return lower !== null || isEmpty ? 0 : METRIC_BAND_RULE.minValues - valuesUsed;
}
