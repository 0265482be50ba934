/** One client's events of every kind, merged into a single list. */

/**
 * The pages choose a glyph for each slug. The order ranks events of the same instant. Cursors carry
 * the rank, so only append.
 */
export const TYPE_ICON = {
  workout_session: 'workout',
  body_metric: 'metric',
  habit_checkin: 'habit',
  survey_completed: 'survey',
  goal_created: 'goal',
  goal_completed: 'goal-reached',
  client_note: 'note',
  nutrition_meal: 'meal',
  phase_started: 'phase',
  phase_ended: 'phase',
  cycle_period: 'cycle',
  cycle_log: 'cycle',
  external_activity: 'activity',
  supplement_day: 'supplement',
  progress_photo: 'photo',
} as const;

export type ActivityEventType = keyof typeof TYPE_ICON;
export const EVENT_TYPES = Object.keys(TYPE_ICON) as readonly ActivityEventType[];

export type ActivityIconSlug = (typeof TYPE_ICON)[ActivityEventType];

export type Trend = 'up' | 'down' | 'flat';

/** The mean of seven days beside that of the seven before. */
export interface WeekTrend {
  readonly rolling_avg_7d: number | null;
  readonly prev_avg_7d: number | null;
  readonly trend: Trend | null;
}

export interface SessionPersonalRecord {
  /** In which of the session's exercises it was set. */
  readonly session_exercise_id: string;
  readonly exercise_id: string;
  readonly exercise_name: string | null;
  /** `e1rm` and `weight` are in kilograms. */
  readonly kind: 'e1rm' | 'weight' | 'reps';
  readonly value: number;
  readonly previous: number;
}

interface PhasePayload {
  readonly phase_id: string;
  readonly intent: string | null;
  readonly start_date: string | null;
  readonly end_date: string | null;
}

/** A fact that is absent is null, never zero. Photos aren't mirrored, so they have no rows. */
export interface ActivityPayloads {
  workout_session: {
    readonly session_id: string;
    /** The display status: a session with `completed_at` is completed. */
    readonly status: string;
    readonly exercises_total: number;
    readonly sets_done: number;
    readonly sets_total: number;
    readonly duration_minutes: number | null;
    readonly total_volume_kg: number | null;
    readonly overall_rpe: number | null;
    readonly pr_count: number;
    readonly prs: readonly SessionPersonalRecord[];
    readonly scheduled_date: string | null;
  };
  body_metric: WeekTrend & {
    readonly entry_id: string;
    readonly metric_key: string;
    readonly value_number: number | null;
    readonly value_text: string | null;
    readonly value_boolean: boolean | null;
    readonly value_date: string | null;
  };
  habit_checkin: {
    readonly completion_id: string;
    readonly habit_id: string | null;
    readonly status: string;
    readonly value_number: number | null;
    readonly unit: string | null;
    readonly scheduled_date: string | null;
  };
  survey_completed: {
    readonly completion_id: string;
    readonly survey_id: string | null;
    readonly survey_response_id: string | null;
  };
  goal_created: {
    readonly goal_id: string;
    readonly category: string | null;
    readonly target_value: number | null;
    readonly start_value: number | null;
    readonly unit: string | null;
    readonly deadline: string | null;
  };
  goal_completed: {
    readonly goal_id: string;
    readonly current_value: number | null;
    readonly target_value: number | null;
    readonly unit: string | null;
  };
  client_note: {
    readonly note_id: string;
    readonly category: string | null;
    readonly is_pinned: boolean;
  };
  nutrition_meal: {
    readonly entry_date: string;
    /** Empty for entries without one. */
    readonly meal_type: string;
    readonly item_count: number;
    /** Null for what no entry states. */
    readonly calories: number | null;
    readonly protein_g: number | null;
    readonly carbs_g: number | null;
    readonly fat_g: number | null;
  };
  supplement_day: {
    readonly scheduled_date: string;
    /** These three count the schedule's slots; the `recorded_` ones count every logged dose. */
    readonly scheduled: number;
    readonly taken: number;
    readonly skipped: number;
    readonly recorded_taken: number;
    readonly recorded_skipped: number;
    readonly missed: number;
  };
  phase_started: PhasePayload;
  phase_ended: PhasePayload;
  cycle_period: {
    readonly period_id: string;
    readonly start_date: string;
    readonly period_length: number | null;
  };
  cycle_log: { readonly log_id: string; readonly log_date: string };
  external_activity: {
    readonly recording_id: string;
    readonly activity_type: string;
    readonly duration_s: number;
    readonly distance_m: number | null;
    readonly elevation_gain_m: number | null;
    readonly active_energy_kcal: number | null;
    readonly avg_hr: number | null;
    readonly source_type: string;
    readonly has_route: boolean;
  };
}

export type FeedEventType = keyof ActivityPayloads;

const TYPE_PANEL = {
  workout_session: 'workoutSessions',
  body_metric: 'progress',
  habit_checkin: 'habits',
  survey_completed: 'surveys',
  goal_created: 'goals',
  goal_completed: 'goals',
  client_note: 'notes',
  nutrition_meal: 'nutritionDiary',
  phase_started: 'phases',
  phase_ended: 'phases',
  cycle_period: 'cycleTracking',
  cycle_log: 'cycleTracking',
  external_activity: 'activities',
  supplement_day: 'supplementHistory',
} as const satisfies Record<FeedEventType, string>;

/** The panel of the client's workspace that owns an event. */
export interface ActivityDeeplink {
  readonly panel: (typeof TYPE_PANEL)[FeedEventType];
  readonly sessionId?: string;
}

export const deeplinkFor = (type: FeedEventType, sessionId?: string): ActivityDeeplink => ({
  panel: TYPE_PANEL[type],
  ...(sessionId && { sessionId }),
});

export interface FeedRowOf<Type extends FeedEventType> {
  readonly type: Type;
  /** Unique across all types. */
  readonly event_id: string;
  /** A UTC instant of fixed width; for an event without a time, the start of the client's day. */
  readonly sort_ts: string;
  /** The client's civil day. Group by this, never by `sort_ts`. */
  readonly day: string;
  /** `HH:MM` on the client's clock; null for an event that has only a day. */
  readonly time: string | null;
  readonly title: string;
  readonly subtitle: string | null;
  readonly icon: ActivityIconSlug;
  readonly payload: ActivityPayloads[Type];
  readonly deeplink: ActivityDeeplink;
}

export type ActivityFeedRow = { [Type in FeedEventType]: FeedRowOf<Type> }[FeedEventType];

export interface ClientContractArgs {
  readonly clientUserId: string;
  readonly clientContractId: string;
}

export interface ActivityListArgs extends ClientContractArgs {
  readonly cursor?: string | null;
  readonly limit?: number;
  /** Absent or empty means every type. */
  readonly types?: readonly ActivityEventType[];
  readonly language?: string;
  /** The client's days, both included. */
  readonly from?: string | null;
  readonly to?: string | null;
}

export interface ActivityListResult {
  readonly rows: readonly ActivityFeedRow[];
  readonly nextCursor: string | null;
}
