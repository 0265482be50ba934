/** The server's analysis of a client's training over a period. */

/** A set meets its prescription within this fraction of the weight, and so many repetitions. */
export const PRESCRIPTION_WEIGHT_BAND = 0.025;
/**
 * An absolute count, where the weight band is relative: 8 prescribed repetitions are met by 7 to
 * 9, and 100 kg by 97.5 to 102.5 kg.
 */
export const PRESCRIPTION_REPS_BAND = 1;

/**
 * Weight and repetitions are judged apart, each share with its own count of sets, so one may be
 * null while the other has a figure.
 */
export interface PrescriptionInsight {
  readonly weight_in_band_pct: number | null;
  readonly weight_basis_sets: number;
  readonly reps_in_band_pct: number | null;
  readonly reps_basis_sets: number;
  readonly weight_drift_pct: number | null;
  readonly reps_drift: number | null;
  readonly drift_direction: string;
}

export interface RestByExercise {
  readonly exercise_id: string;
  readonly exercise_name: string;
  readonly sample_count: number;
  readonly avg_seconds: number | null;
  readonly median_seconds: number | null;
  readonly avg_prescribed_seconds: number | null;
  readonly avg_delta_seconds: number | null;
}

export interface RestInsight {
  readonly note?: string;
  /**
   * The two slopes have different units, seconds per set and seconds per day, and each has its own
   * count of what was fitted.
   */
  readonly creep: {
    readonly within_session_sec_per_set: number | null;
    readonly sessions_fitted: number;
    readonly across_window_sec_per_day: number | null;
    readonly days_fitted: number;
  };
  readonly by_exercise: readonly RestByExercise[];
}

/**
 * Serves single exercises and the overall figure alike, which is why the exercise fields are
 * optional; a reader of `by_exercise` must still allow for their absence.
 */
export interface RPEGap {
  readonly exercise_id?: string;
  readonly exercise_name?: string;
  readonly sample_count: number;
  readonly avg_prescribed_rpe: number | null;
  readonly avg_reported_rpe: number | null;
  readonly avg_gap: number | null;
  readonly trend_per_day: number | null;
}

export interface E1RMTrend {
  readonly exercise_id: string;
  readonly exercise_name: string;
  /**
   * The points carry no day, so a chart can only space them by position; the slope per week can't
   * be recomputed from them.
   */
  readonly points: readonly { readonly e1rm: number }[];
  readonly first_e1rm: number | null;
  readonly last_e1rm: number | null;
  readonly best_e1rm: number | null;
  readonly slope_per_week: number | null;
  /**
   * Absent is not the same as `fired: false`, which is a verdict and may come with a reason.
   */
  readonly plateau?: {
    readonly fired: boolean;
    readonly weeks_covered: number;
    readonly not_fired_reason: string | null;
  };
}

/**
 * Shared by `by_weekday` and `by_plan_day`: a key has a meaning only together with the list it
 * came from.
 */
export interface SkipBucket {
  /** An ISO weekday, or a day of the plan. */
  readonly key: string;
  readonly label: string;
  readonly scheduled: number;
  readonly completed: number;
  readonly missed: number;
  readonly excused_skips: number;
  readonly miss_rate_pct: number | null;
}

export interface MuscleVolumeRow {
  readonly group_id: string;
  readonly display_name: string;
  /** Null for a group that was not measured. */
  readonly set_count: number | null;
}

export interface PREntry {
  readonly day: string;
  readonly exercise_id: string;
  readonly exercise_name: string;
  readonly weight_kg: number | null;
  readonly reps: number | null;
  readonly e1rm: number | null;
  readonly quality: string;
}

export interface InsightsTrainingPayload {
  /** How many more sessions the period needs before trends are reported. */
  readonly needs_sessions?: number;
  /**
   * Required even when `needs_sessions` is set, as are the blocks below: a figure that can't be
   * given is null inside its block.
   */
  readonly prescription: PrescriptionInsight;
  readonly rest: RestInsight;
  readonly rpe: {
    readonly overall: RPEGap & { readonly days_fitted: number };
    readonly by_exercise: readonly RPEGap[];
  };
  readonly e1rm: readonly E1RMTrend[];
  readonly e1rm_filter: string;
  readonly density: {
    readonly active_minutes_basis: string;
    readonly avg_active_minutes: number | null;
    /**
     * Per week, while the rest creep is per day: 0.5 a day equals 3.5 a week.
     */
    readonly duration_drift_min_per_week: number | null;
    readonly days_fitted: number;
  };
  readonly skips: {
    readonly overall_adherence_pct: number | null;
    readonly total_completed: number;
    readonly total_scheduled: number;
    readonly by_weekday: readonly SkipBucket[];
    readonly by_plan_day: readonly SkipBucket[];
  };
  readonly muscle_volume: readonly MuscleVolumeRow[];
  readonly pr_feed: readonly PREntry[];
}
