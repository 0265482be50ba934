/*
 * Turns stored rows of workout sessions, their exercises and their sets into read-only shapes with
 * camelCase names. `toSessionExerciseView` builds one exercise and passes its set rows through
 * `toSessionSetView`; `toSessionListItem` works apart from them and takes its status and name from
 * resolvers that weigh several sources. Columns are read leniently: a number that can't be read
 * becomes null instead of raising an error. The functions keep no state and may be called in any
 * order.
 */
import { textOrNull, type UnknownRecord } from '../core/guards';
import { jsonRecord, jsonRecordOrNull } from '../core/json-column';
import { finiteOrNull } from '../core/numbers';
import { dateOnly } from '../days/civil-day';
import type { TableRow } from '../sdk/table-row';
import { activityTypeLabel, canonicalActivityType, catalogLanguage } from './activity-catalogue';
import {
  LOAD_BASES,
  LOAD_DISPLAY_UNITS,
  type LoadBasis,
  type LoadProfileDisplayUnit,
} from './load-units';
import { resolveSessionDisplayStatus } from './session-status';

/**
 * Null in a number means missing or unreadable, so it must not be shown as zero. `setNumber` is
 * the exception: it falls back to 0, which matches no planned set because those count from 1.
 */
export interface SessionSetView {
  readonly id: string;
  readonly setNumber: number;
  readonly status: string | null;
  readonly plannedReps: number | null;
  readonly plannedWeightKg: number | null;
  readonly plannedRestSeconds: number | null;
  readonly plannedRpe: number | null;
  readonly plannedTempo: string | null;
  readonly actualReps: number | null;
  readonly actualWeightKg: number | null;
  readonly actualRestSeconds: number | null;
  readonly actualRpe: number | null;
  readonly isWarmup: boolean;
  readonly isDropset: boolean;
  readonly isFailure: boolean;
  readonly isAmrap: boolean;
  readonly isRestPause: boolean;
  readonly volumeKg: number | null;
  readonly effectiveLoadKg: number | null;
  /**
   * Null also for a stored value that `LOAD_BASES` doesn't list; `loadDisplayUnit` follows the
   * same rule with its own list.
   */
  readonly loadBasis: LoadBasis | null;
  readonly loadDisplayUnit: LoadProfileDisplayUnit | null;
  readonly notes: string | null;
  /**
   * Accepts an object stored as JSON text too: '{"pace":300}' arrives here as an object with
   * `pace` 300.
   */
  readonly plannedMetrics: UnknownRecord | null;
  readonly actualMetrics: UnknownRecord | null;
  readonly videoMediaId: string | null;
}

export interface SessionExerciseView {
  readonly id: string;
  readonly exerciseId: string | null;
  /** Empty without a snapshot: a placeholder here would hide the catalogue's name. */
  readonly exerciseName: string;
  /**
   * Filled only if the snapshot's `kind` is 'activity', so null marks every other kind of entry.
   */
  readonly activityType: string | null;
  readonly orderIndex: number;
  readonly status: string | null;
  readonly supersetId: string | null;
  readonly notes: string | null;
  readonly averageRpe: number | null;
  readonly totalVolumeKg: number | null;
  readonly plannedExerciseId: string | null;
  /**
   * In the order in which the caller passed the rows.
   */
  readonly sets: readonly SessionSetView[];
}

export interface SessionListItem {
  readonly id: string;
  /**
   * The resolved status, which can differ from `rawStatus`: a row that says "in-progress" but has
   * a `completed_at` gives 'completed' here and keeps "in-progress" there.
   */
  readonly status: string;
  readonly rawStatus: string | null;
  /** `YYYY-MM-DD` */
  readonly scheduledDate: string | null;
  readonly startedAt: string | null;
  readonly completedAt: string | null;
  readonly durationMinutes: number | null;
  readonly overallRpe: number | null;
  readonly totalVolumeKg: number | null;
  readonly displayName: string | null;
}

/**
 * Missing flags become false, so callers needn't handle a third state. The two load columns are
 * looked up in their lists with `find`, which both rejects unknown text and narrows the type
 * without a cast.
 */
export const toSessionSetView = (row: TableRow<'workout_session_sets'>): SessionSetView => ({
  id: row.id,
  setNumber: finiteOrNull(row.set_number) ?? 0,
  status: row.status ?? null,
  plannedReps: finiteOrNull(row.planned_reps),
  plannedWeightKg: finiteOrNull(row.planned_weight_kg),
  plannedRestSeconds: finiteOrNull(row.planned_rest_seconds),
  plannedRpe: finiteOrNull(row.planned_rpe),
  plannedTempo: row.planned_tempo ?? null,
  actualReps: finiteOrNull(row.actual_reps),
  actualWeightKg: finiteOrNull(row.actual_weight_kg),
  actualRestSeconds: finiteOrNull(row.actual_rest_seconds),
  actualRpe: finiteOrNull(row.actual_rpe),
  isWarmup: row.is_warmup ?? false,
  isDropset: row.is_dropset ?? false,
  isFailure: row.is_failure ?? false,
  isAmrap: row.is_amrap ?? false,
  isRestPause: row.is_rest_pause ?? false,
  volumeKg: finiteOrNull(row.volume_kg),
  effectiveLoadKg: finiteOrNull(row.effective_load_kg),
  loadBasis: LOAD_BASES.find((basis) => basis === row.load_basis) ?? null,
  loadDisplayUnit: LOAD_DISPLAY_UNITS.find((unit) => unit === row.load_display_unit) ?? null,
  notes: row.notes ?? null,
  plannedMetrics: jsonRecordOrNull(row.planned_metrics),
  actualMetrics: jsonRecordOrNull(row.actual_metrics),
  videoMediaId: row.video_media_id ?? null,
});

/** An activity by its type: a phone may store none of its names, and others store the English one. */
export function performedName(snapshot: unknown, language: string): string | null {
  // The snapshot may be of any shape, hence the tolerant read. The label is joined with `||`, so
  // that an empty one also gives way to the stored name.
  const { activity_type, name } = jsonRecord(snapshot);
  const type = canonicalActivityType(activity_type);
  return activityTypeLabel(type, catalogLanguage(language)) || textOrNull(name);
}

/**
 * `setRows` must hold just the sets of this entry, already sorted: they are neither filtered by
 * entry nor reordered here.
 */
export function toSessionExerciseView(
  row: TableRow<'workout_session_exercises'>,
  setRows: readonly TableRow<'workout_session_sets'>[],
): SessionExerciseView {
  // Name and activity type come from this copy inside the row, the remaining fields from the row's
  // own columns. An `activity_type` of 'RUNNING' becomes 'running'.
  const snapshot = jsonRecord(row.exercise_snapshot);
  return {
    id: row.id,
    exerciseId: row.exercise_id ?? null,
    exerciseName: textOrNull(snapshot.name) ?? '',
    activityType:
      snapshot.kind === 'activity' ? canonicalActivityType(snapshot.activity_type) : null,
    orderIndex: finiteOrNull(row.order_index) ?? 0,
    status: row.status ?? null,
    supersetId: row.superset_id ?? null,
    notes: row.notes ?? null,
    averageRpe: finiteOrNull(row.average_rpe),
    totalVolumeKg: finiteOrNull(row.total_volume_kg),
    plannedExerciseId: row.planned_exercise_id ?? null,
    sets: setRows.map(toSessionSetView),
  };
}

/** The session's own name, else that of its planned workout. Each view words "no name" itself. */
export const resolveSessionDisplayName = (
  session: { readonly name?: string | null } | null | undefined,
  joinedName?: string | null,
): string | null => session?.name?.trim() || joinedName?.trim() || null;

/**
 * The whole row goes to the status resolver, because it needs `completed_at` beside `status`.
 * `joinedName` is used only if the session's own name is missing or blank: '  ' with ' Push A '
 * gives 'Push A'.
 */
export const toSessionListItem = (
  row: TableRow<'workout_sessions'>,
  joinedName?: string | null,
): SessionListItem => ({
  id: row.id,
  status: resolveSessionDisplayStatus(row),
  rawStatus: row.status ?? null,
  scheduledDate: dateOnly(row.scheduled_date),
  startedAt: row.started_at ?? null,
  completedAt: row.completed_at ?? null,
  durationMinutes: finiteOrNull(row.duration_minutes),
  overallRpe: finiteOrNull(row.overall_rpe),
  totalVolumeKg: finiteOrNull(row.total_volume_kg),
  displayName: resolveSessionDisplayName(row, joinedName),
});
