/** The exercises and sets of sessions, and which of those sets count for what. */
import { groupBy } from '@shared/core/group-by';
import { textOrNull } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import type { RowFields } from '@shared/sdk/table-row';
import { liveSetE1RM } from '@shared/training/personal-records';
import { repsOf, weightOf } from '@shared/training/session-reports';
import { sessionVolumeCountsSet } from '@shared/training/session-volume';
import type { CatalogExercise } from '../catalog-read-session';
import type { JobReads } from '../job-reads';
import { idsOf, type Session } from './consistency-rows';
import type { Timed } from './time-spans';

/**
 * The literal names both select the columns in loadSessionDetail and type SessionSet, so a column
 * added here is read and typed in one go.
 */
const SET_FIELDS = [
  'workout_session_exercise_id',
  'status',
  'actual_weight_kg',
  'actual_reps',
  'volume_kg',
  'load_display_unit',
  'is_warmup',
  'is_dropset',
  'is_rest_pause',
  'is_failure',
] as const;

export type SessionSet = RowFields<'workout_session_sets', 'id' | (typeof SET_FIELDS)[number]>;

/** One exercise of one session. It is dated by the session, not by when its row was written. */
export interface PerformedExercise extends Timed {
  readonly sessionId: string;
  /**
   * Null when the row names no exercise; personalRecords then tells exercises apart by name.
   */
  readonly exerciseId: string | null;
  readonly equipmentVariantId: string | null;
  readonly name: string;
  /**
   * volumeByMuscleGroup splits an exercise's volume by these percentages.
   */
  readonly engagements: CatalogExercise['engagements'];
  readonly sets: readonly SessionSet[];
}

/** Both rules are the session tracker's, so a volume or a record reads the same there and here. */
export const isKgWorkingSet: (set: SessionSet) => boolean = sessionVolumeCountsSet;

/**
 * A set must pass the volume rule and also yield an estimate, so a set can count towards volume
 * and still set no record.
 */
export const isPrEligibleSet = (set: SessionSet): boolean =>
  isKgWorkingSet(set) &&
  liveSetE1RM({
    actualWeightKg: weightOf(set),
    actualReps: repsOf(set),
    isDropset: Boolean(set.is_dropset),
    isRestPause: Boolean(set.is_rest_pause),
    isFailure: Boolean(set.is_failure),
  }) !== null;

/** In the order of the sessions. */
export async function loadSessionDetail(
  reads: JobReads,
  sessions: readonly Pick<Session, 'id' | 'at'>[],
): Promise<PerformedExercise[]> {
  const rows = await reads.fields(
    'workout_session_exercises',
    ['workout_session_id', 'exercise_id', 'equipment_variant_id', 'exercise_snapshot'],
    {
      workout_session_id: idsOf(sessions),
    },
  );
  // Sets refer to the exercise row, not to the session, so the rows have to be read first.
  const sets = await reads.fields('workout_session_sets', SET_FIELDS, {
    workout_session_exercise_id: idsOf(rows),
  });
  if (rows.length === 0) return [];
  // Rows without an exercise id are dropped and repeated ids are asked for once: a, null, a
  // becomes a single a.
  const catalog = await reads.run(() =>
    reads.catalog.exercises([...new Set(rows.flatMap((row) => row.exercise_id ?? []))]),
  );
  const rowsBySession = groupBy(rows, (row) => row.workout_session_id);
  const setsByRow = groupBy(sets, (set) => set.workout_session_exercise_id);
  // Walking the sessions rather than the rows keeps the callers' order. personalRecords leaves a
  // record with the first of two equal lifts, so this order decides its date. A session without
  // exercises adds nothing.
  return sessions.flatMap(({ id: sessionId, at }) =>
    (rowsBySession.get(sessionId) ?? []).map((row) => {
      const known = catalog.get(row.exercise_id ?? '');
      // The catalog's name wins over the one in the row's snapshot. An exercise that the catalog
      // doesn't know has no engagements: it is missing from the muscle groups but still counts for
      // intensity and records.
      return {
        sessionId,
        at,
        exerciseId: row.exercise_id ?? null,
        equipmentVariantId: row.equipment_variant_id ?? null,
        name: known?.name ?? textOrNull(jsonRecord(row.exercise_snapshot).name) ?? '',
        engagements: known?.engagements ?? [],
        sets: setsByRow.get(row.id) ?? [],
      };
    }),
  );
}
