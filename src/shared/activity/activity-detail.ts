/** What a feed row expands into. A missing value is null, and a stored zero stays zero. */
import type { SessionRecordingTotals } from './session-recording';

export interface ActivityDetailArgs {
  readonly clientUserId: string;
  readonly type: string;
  /** The session id, the day of a meal or of the doses, or the metric key. */
  readonly key: string;
  /** The meal type of a meal. */
  readonly slot?: string;
  /** Of activities and the values of a metric's history. */
  readonly language?: string;
}

export interface SessionDetailSet {
  readonly id: string;
  readonly set_number: number;
  readonly planned_reps: number | null;
  readonly planned_weight_kg: number | null;
  readonly planned_rpe: number | null;
  readonly planned_tempo: string | null;
  readonly planned_rest_seconds: number | null;
  /** What repetitions and a load can't say, such as a hold's `duration`; null without any. */
  readonly planned_metrics: Readonly<Record<string, number>> | null;
  readonly actual_reps: number | null;
  readonly actual_weight_kg: number | null;
  readonly actual_rpe: number | null;
  readonly actual_rest_seconds: number | null;
  readonly actual_metrics: Readonly<Record<string, number>> | null;
  /** As the client's app stored them. Never recomputed, so that a disagreement stays visible. */
  readonly reps_variance: number | null;
  readonly weight_variance_kg: number | null;
  readonly volume_kg: number | null;
  readonly effective_load_kg: number | null;
  readonly load_basis: string | null;
  readonly load_display_unit: string | null;
  readonly status: string;
  readonly is_warmup: boolean;
  readonly is_dropset: boolean;
  readonly is_rest_pause: boolean;
  readonly is_failure: boolean;
  readonly completed_at: string | null;
  /** Seconds since the previous completed set of the same exercise. */
  readonly derived_rest_seconds: number | null;
  readonly notes: string | null;
  readonly video_media_id: string | null;
}

export interface SessionDetailExercise {
  readonly id: string;
  readonly planned_exercise_id: string | null;
  readonly exercise_id: string | null;
  readonly name: string;
  readonly superset_id: string | null;
  readonly order_index: number | null;
  readonly status: string;
  readonly started_at: string | null;
  readonly completed_at: string | null;
  readonly average_rpe: number | null;
  readonly total_volume_kg: number | null;
  readonly notes: string | null;
  readonly sets: readonly SessionDetailSet[];
}

export interface SessionDetailSummary {
  /** Also of a workout that has left the plan. */
  readonly workout_name: string | null;
  readonly started_at: string | null;
  readonly completed_at: string | null;
  readonly status: string;
  readonly overall_rating: number | null;
  readonly notes: string | null;
  readonly trainer_notes: string | null;
}

export interface WorkoutSessionDetail {
  readonly kind: 'workout_session';
  readonly exercises: readonly SessionDetailExercise[];
  readonly summary: SessionDetailSummary | null;
  readonly recording: SessionRecordingTotals;
}

export interface MealItem {
  readonly id: string;
  readonly food_name: string;
  readonly portion_size: string | number | null;
  readonly calories: number | null;
}

export interface Dose {
  readonly id: string;
  readonly name: string;
  /** `HH:MM`. */
  readonly scheduled_time: string | null;
  readonly status: string;
  readonly completed_at: string | null;
  readonly on_time: boolean | null;
}

export interface MetricHistoryEntry {
  readonly measured_at: string | null;
  readonly value_number: number | null;
  readonly value: string | null;
}

export type ActivityDetail =
  | WorkoutSessionDetail
  | { readonly kind: 'nutrition_meal'; readonly items: readonly MealItem[] }
  | { readonly kind: 'supplement_day'; readonly doses: readonly Dose[] }
  | { readonly kind: 'body_metric'; readonly history: readonly MetricHistoryEntry[] }
  | { readonly kind: 'none' };
