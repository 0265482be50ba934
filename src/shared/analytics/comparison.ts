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

/** Sums of windows that may differ in length, so each also stands per day. */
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
