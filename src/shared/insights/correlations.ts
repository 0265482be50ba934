/** The rules of the server's correlation engine. */

export const CORRELATION_MIN_OVERLAP_DAYS = 14;
export const CORRELATION_WINDOW_DAYS = 90;
export const CORRELATION_LAGS = [0, 1, 2] as const;
export const CORRELATION_MIN_ABS_RHO = 0.3;
export const CORRELATION_MAX_PER_AREA_PAIR = 2;
export const CORRELATION_MAX_ROWS = 6;

/** Pairs that measure one thing twice. */
export const CORRELATION_EXCLUDED_PAIRS: readonly (readonly [string, string])[] = [
  ['workout.sets', 'workout.volume'],
  ['health.sleep_asleep_min', 'health.sleep_deep_min'],
  ['health.sleep_asleep_min', 'health.sleep_light_min'],
  ['health.sleep_asleep_min', 'health.sleep_rem_min'],
  ['health.active_energy_kcal', 'health.steps'],
];

/** Rows from before the current engine have only `coefficient` and `sample_size`. */
export interface CorrelationRow {
  readonly id: string;
  /** The two keys are in lexicographic order. */
  readonly metric_a_key: string;
  readonly metric_b_key: string;
  readonly rho: number | null;
  readonly coefficient: number;
  readonly prev_rho: number | null;
  /** Positive: B followed A by so many days. Negative: A followed B. */
  readonly lag_days: number | null;
  readonly sample_size: number;
  readonly window_days: number | null;
  readonly confidence: string;
  readonly stability: string;
}
