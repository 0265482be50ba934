/** Patterns across a client's sleep, training, nutrition and messages over a period. */

/** Training after short nights against training after the others. */
export interface SleepPerformance {
  readonly metric_key: string;
  /**
   * The nullable measures stay separate from the counts, which are plain numbers; a reader has to
   * handle null before calculating with a median, threshold or gap.
   */
  readonly median_sleep_min: number | null;
  readonly short_threshold_min: number | null;
  readonly short_nights: number;
  readonly normal_nights: number;
  readonly short_days_with_training: number;
  readonly normal_days_with_training: number;
  readonly avg_rpe_gap_after_short: number | null;
  readonly avg_rpe_gap_after_normal: number | null;
  readonly rpe_gap_delta: number | null;
  readonly sufficient: boolean;
  readonly pairing_note: string;
}

/**
 * Adding a side here adds four required fields to `ResponseTimes`.
 */
type Side = 'staff' | 'client';

/**
 * The template keys expand to eight flat fields, such as `staff_samples` and
 * `client_trend_min_per_day`. The sample counts are numbers, the other six may be null.
 */
export type ResponseTimes = Readonly<
  Record<`${Side}_samples`, number> &
    Record<`${Side}_${'median_min' | 'avg_min' | 'trend_min_per_day'}`, number | null>
>;

export interface DayProfile {
  readonly weekday: number;
  readonly sessions_completed: number;
  readonly sessions_scheduled: number;
  readonly training_miss_pct: number | null;
  readonly rpe_gap_samples: number;
  readonly avg_rpe_gap: number | null;
  readonly nutrition_hit_pct: number | null;
  readonly nutrition_basis_days: number;
  readonly doses_taken: number;
  readonly doses_scheduled: number;
  readonly sleep_samples: number;
  readonly avg_sleep_min: number | null;
}

export interface InsightsCrossDomainPayload {
  readonly sleep_consent?: string;
  /**
   * The whole block can be null, which is different from a block whose `sufficient` is false.
   */
  readonly sleep_performance: SleepPerformance | null;
  readonly response_times: ResponseTimes;
  readonly day_analysis: {
    readonly days: readonly DayProfile[];
    /**
     * May be a number, a string or null, so narrow the type before comparing it with
     * `DayProfile.weekday`, which is a number.
     */
    readonly best_weekday: number | string | null;
    readonly worst_weekday: number | string | null;
    /** The domain that decided, or `insufficient_data`. */
    readonly basis: string;
  };
}
