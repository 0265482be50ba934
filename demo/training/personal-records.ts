import { textOrNull } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { sessionVolumeCountsSet } from '@shared/training/session-volume';
import type { Commit, Database } from '../tables/database';
import type { Row } from '../tables/stored-table';

/** Keeps the records of completed sessions. One may be older than the sessions that are still there. */
export function noteRecords(database: Database, commits: readonly Commit[]): void {
  for (const { table, row } of commits) {
    if (table === 'workout_sessions' && row.status === 'completed') {
      const exercises = database.find(
        'workout_session_exercises',
        ({ workout_session_id }) => workout_session_id === row.id,
      );
      for (const exercise of exercises) noteRecord(database, exercise, row);
    }
    // A set can arrive after its session was completed.
    if (table === 'workout_session_sets') {
      const exercise = database.live('workout_session_exercises', row.workout_session_exercise_id);
      const session = database.live('workout_sessions', exercise?.workout_session_id);
      if (exercise && session?.status === 'completed') noteRecord(database, exercise, session);
    }
  }
}

/** The heaviest working set of an exercise, on a machine the heaviest on that machine. */
function noteRecord(database: Database, exercise: Row, { user_id, company_id }: Row): void {
  const { exercise_id, equipment_variant_id = null } = exercise;
  const [record] = database.findOfUser(
    'client_personal_records',
    user_id,
    (row) =>
      row.exercise_id === exercise_id &&
      (row.equipment_variant_id ?? null) === equipment_variant_id,
  );
  let best = finiteOrNull(record?.max_weight_kg) ?? 0;
  let set: Row | undefined;
  for (const each of database.find('workout_session_sets', isWorkingSetOf(exercise))) {
    const kg = finiteOrNull(each.actual_weight_kg) ?? 0;
    if (kg > best) [best, set] = [kg, each];
  }
  if (!exercise_id || !set) return;
  database.write('client_personal_records', {
    ...(record ? { id: record.id } : { user_id, company_id, exercise_id, equipment_variant_id }),
    max_weight_kg: best,
    reps_at_max: set.actual_reps,
    achieved_at: set.completed_at ?? database.clock.instant(),
  });
}

const isWorkingSetOf = (exercise: Row) => (set: Row) =>
  set.workout_session_exercise_id === exercise.id &&
  sessionVolumeCountsSet({
    status: textOrNull(set.status),
    is_warmup: set.is_warmup === true,
    load_display_unit: textOrNull(set.load_display_unit),
  });
