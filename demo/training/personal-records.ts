import { textOrNull } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { sessionVolumeCountsSet } from '@shared/training/session-volume';
import type { Commit, Database } from '../tables/database';
import type { Row } from '../tables/stored-table';

/** Keeps the records of completed sessions. One may be older than the sessions that are still there. */
export function noteRecords(database: Database, commits: readonly Commit[]): void {
  for (const { table, row, before } of commits) {
    if (
      table === 'workout_sessions' &&
      [row, before].some((each) => each?.status === 'completed')
    ) {
      const exercises = database.find(
        'workout_session_exercises',
        ({ workout_session_id }) => workout_session_id === row.id,
      );
      for (const exercise of exercises) noteRecord(database, exercise, row);
    }
    // A set can arrive after its session was completed, and be corrected or go with its session.
    if (table === 'workout_session_sets') {
      const exercise = database.get('workout_session_exercises', row.workout_session_exercise_id);
      const session = database.get('workout_sessions', exercise?.workout_session_id);
      if (exercise && session?.status === 'completed')
        noteRecord(database, exercise, session, before);
    }
  }
}

const weightOf = (set: Row | undefined) => finiteOrNull(set?.actual_weight_kg) ?? 0;

const isWorkingSet = (set: Row) =>
  sessionVolumeCountsSet({
    status: textOrNull(set.status),
    is_warmup: set.is_warmup === true,
    load_display_unit: textOrNull(set.load_display_unit),
  });

const repsOf = (set: Row | undefined) => finiteOrNull(set?.actual_reps) ?? 0;

/** Of the same weight, the set with the most repetitions. */
const heaviest = (sets: readonly Row[]): Row | undefined =>
  sets
    .filter((set) => isWorkingSet(set) && weightOf(set) > 0)
    .reduce<Row | undefined>((best, set) => {
      const lead = weightOf(set) - weightOf(best) || repsOf(set) - repsOf(best);
      return lead > 0 ? set : best;
    }, undefined);

const setsOf = (database: Database, exercises: readonly Row[]) => {
  const ids = new Set(exercises.map(({ id }) => id));
  return database.find('workout_session_sets', (set) => ids.has(set.workout_session_exercise_id));
};

/**
 * The heaviest working set of an exercise, on a machine the heaviest on that machine. A record that
 * one of these sets held is looked for anew among all; `before` is how a changed set was.
 */
function noteRecord(database: Database, exercise: Row, session: Row, before?: Row): void {
  const { exercise_id, equipment_variant_id = null } = exercise;
  const { user_id, company_id } = session;
  if (!exercise_id) return;
  const isSameExercise = (row: Row) =>
    row.exercise_id === exercise_id && (row.equipment_variant_id ?? null) === equipment_variant_id;
  const [record] = database.findOfUser('client_personal_records', user_id, isSameExercise);
  const held = finiteOrNull(record?.max_weight_kg) ?? 0;
  const isRecord = (set: Row | undefined) =>
    weightOf(set) === held && set?.actual_reps === record?.reps_at_max;

  let sets = setsOf(database, [exercise]);
  const wasHeldHere = record !== undefined && [before, ...sets].some(isRecord);
  if (wasHeldHere) {
    const isCompleted = ({ status }: Row) => status === 'completed';
    const sessions = database.findOfUser('workout_sessions', user_id, isCompleted);
    const ids = new Set(sessions.map(({ id }) => id));
    const isPerformed = (row: Row) => isSameExercise(row) && ids.has(row.workout_session_id);
    sets = setsOf(database, database.find('workout_session_exercises', isPerformed));
  } else if (session.status !== 'completed' || session.deleted_at) return;

  const best = heaviest(sets);
  if (!best && wasHeldHere) database.delete('client_personal_records', String(record.id));
  const lead = weightOf(best) - held || repsOf(best) - (finiteOrNull(record?.reps_at_max) ?? 0);
  if (!best || isRecord(best) || (!wasHeldHere && lead <= 0)) return;
  // A set that was entered after the training has no time of its own.
  const entry = database.get('workout_session_exercises', best.workout_session_exercise_id);
  const trained = database.get('workout_sessions', entry?.workout_session_id);
  database.write('client_personal_records', {
    ...(record ? { id: record.id } : { user_id, company_id, exercise_id, equipment_variant_id }),
    max_weight_kg: weightOf(best),
    reps_at_max: best.actual_reps,
    achieved_at: best.completed_at ?? trained?.completed_at ?? database.clock.instant(),
  });
}
