/** The server's analysis of a client's diary and body weight over a period. */

export interface WeekdayCell {
  readonly weekday: number;
  /** Days with both a target and an entry. */
  readonly basis_days: number;
  readonly hit_days: number;
  readonly hit_rate_pct: number | null;
  readonly logged_days: number;
  readonly total_days: number;
  readonly avg_vs_target_pct: number | null;
}

export interface LoggingGap {
  readonly start: string;
  readonly end: string;
  readonly days: number;
}

export interface WeightPoint {
  readonly day: string;
  readonly value: number;
}

export interface WeightInsight {
  readonly points: readonly WeightPoint[];
  readonly smoothed: readonly WeightPoint[];
  readonly trend_per_week: number | null;
  readonly goal: {
    readonly basis: string;
    readonly target_value: number | null;
    readonly deadline: string | null;
    readonly required_per_week: number | null;
    readonly observed_per_week: number | null;
    readonly on_pace: boolean | null;
  };
}

export interface InsightsNutritionPayload {
  /** Half the width of the band around a target, as a fraction of it. */
  readonly band: number;
  readonly body_consent?: string;
  readonly weekday: {
    readonly cells: readonly WeekdayCell[];
    readonly protein_hit_rate_pct: number | null;
    readonly protein_hit_days: number;
    readonly protein_basis_days: number;
    readonly calories_hit_rate_pct: number | null;
    readonly current_gap_days: number;
    readonly longest_gap_days: number;
    readonly logging_gaps: readonly LoggingGap[];
  };
  /** Left out without the client's grant. */
  readonly weight?: WeightInsight | null;
}
