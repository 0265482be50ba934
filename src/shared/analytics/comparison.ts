import { mean, percentOf, roundTo } from '../core/numbers';
import { eachDay } from '../days/civil-day';
import type { ComparisonWindow } from './comparison-window';

interface Comparison {
  readonly current: number | null;
  readonly previous: number | null;
  /** In percentage points for percentages. */
  readonly delta: number | null;
  /** In percent of the previous value. */
  readonly pctChange: number | null;
  /** `none`: there is nothing to compare with. A previous 0 is a real baseline. */
  readonly baseline: 'present' | 'none';
  readonly unit: string | null;
}

/** Sums of windows that may differ in length, so each is also given per day. */
interface SumComparison extends Comparison {
  readonly kind: 'sum';
  readonly days: number;
  readonly prevDays: number;
  readonly perDay: number | null;
  readonly prevPerDay: number | null;
  readonly perDayDelta: number | null;
}

/** A value of one period beside that of the period before. */
export type ComparisonValue =
  (Comparison & { readonly kind: 'absolute' | 'percentage' }) | SumComparison;

/** The same in the summaries of client analytics, judged by what is better for the measure. */
export interface AnalyticsComparison {
  readonly current: number;
  readonly previous: number;
  readonly change: number;
  readonly changePercent: number;
  readonly direction: 'improving' | 'declining' | 'stable';
}

type Figure = number | null | undefined;
type Unit = string | null | undefined;

function compare(currentFigure: Figure, previousFigure: Figure, unit: Unit) {
  const current = currentFigure ?? null;
  const previous = previousFigure ?? null;
  if (current === null || previous === null) {
    const none = { previous: null, delta: null, pctChange: null, baseline: 'none' } as const;
    return { ...none, current, unit: unit ?? null };
  }
  const delta = current - previous;
  // Against the magnitude, so that a rise from a negative value reads as a rise.
  const pctChange = percentOf(delta, Math.abs(previous));
  return { current, previous, delta, pctChange, baseline: 'present', unit: unit ?? null } as const;
}

export const absoluteComparison = (
  current: Figure,
  previous: Figure,
  unit?: Unit,
): ComparisonValue => ({ kind: 'absolute', ...compare(current, previous, unit) });

/** The change is in percentage points; a percent of a percent is not reported. */
export const percentageComparison = (current: Figure, previous: Figure): ComparisonValue => ({
  kind: 'percentage',
  ...compare(current, previous, 'pp'),
  pctChange: null,
});

export function sumComparison(
  current: Figure,
  previous: Figure,
  days: number,
  prevDays: number,
  unit?: Unit,
): ComparisonValue {
  const sums = compare(current, previous, unit);
  const rate = (total: number | null, length: number) =>
    total === null || length <= 0 ? null : total / length;
  const rounded = (value: number | null) => (value === null ? null : roundTo(value, 3));
  const [perDay, prevPerDay] = [rate(sums.current, days), rate(sums.previous, prevDays)];
  return {
    kind: 'sum',
    ...sums,
    days,
    prevDays,
    perDay: rounded(perDay),
    prevPerDay: rounded(prevPerDay),
    perDayDelta: perDay === null || prevPerDay === null ? null : rounded(perDay - prevPerDay),
  };
}

export interface MetricPeriodComparison {
  readonly value: ComparisonValue;
  readonly daysWithData: number;
  readonly prevDaysWithData: number;
}

/** Compares the means of the days that have a value. */
export function metricPeriodComparison(
  dailyByDay: ReadonlyMap<string, number>,
  { start, end, prevStart, prevEnd }: ComparisonWindow,
  unit?: Unit,
): MetricPeriodComparison {
  const valuesOf = (from: string, to: string) =>
    eachDay(from, to).flatMap((day) => dailyByDay.get(day) ?? []);
  const current = valuesOf(start, end);
  const previous = prevStart && prevEnd ? valuesOf(prevStart, prevEnd) : [];
  return {
    value: absoluteComparison(mean(current), mean(previous), unit),
    daysWithData: current.length,
    prevDaysWithData: previous.length,
  };
}
