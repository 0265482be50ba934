/*
 * Answers two requests of a trainer: to replace the prescription of a planned exercise, and to
 * swap the exercise of an entry in a session. The swap makes its checks before its first write. It
 * then parts the completed sets from the entry, changes the entry, counts the pair of exercises
 * and logs the swap. The rows it wrote go back in the reply through `syncRows`.
 */
import { randomUUID } from 'node:crypto';
import { toSessionSetView } from '@shared/training/session-views';
import { calculateTotalVolume } from '@shared/training/session-volume';
import { badRequest, notFound } from '../http/refusal';
import { json } from '../http/reply';
import { nonEmptyText, record, text } from '../http/request';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import type { Database } from '../tables/database';
import type { Row } from '../tables/stored-table';
import { versionConflict } from './conflict';

const ENTRIES = 'workout_session_exercises';
const SETS = 'workout_session_sets';

/** Completed sets were done with the old exercise, so they move to an entry of their own. */
function splitOffCompletedSets(database: Database, entry: Row) {
  const sets = database
    .find(SETS, (set) => set.workout_session_exercise_id === entry.id)
    .filter((set) => set.status === 'completed');
  // Null tells the caller that nothing was moved, so the entry keeps its own totals.
  if (sets.length === 0) return null;
  const views = sets.map((set) => toSessionSetView({ ...set, id: String(set.id) }));
  // The copy keeps the old exercise and the other columns of the entry; the fresh id makes it a
  // second row. Its volume is worked out from the moved sets alone.
  const split = database.write(ENTRIES, {
    ...entry,
    id: randomUUID(),
    status: 'completed',
    total_volume_kg: calculateTotalVolume(views),
  });
  const moved = sets.map(({ id }) =>
    database.write(SETS, { id, workout_session_exercise_id: split.id }),
  );
  return { entry: split, sets: moved };
}

/**
 * The direction counts: a swap from A to B and one from B to A are kept apart, as are companies.
 * The first swap of a pair writes 1, and a pair that stands at 3 goes to 4.
 */
function countAlternative(database: Database, from: unknown, to: unknown, company_id: unknown) {
  const [known] = database.find(
    'exercise_alternatives',
    (row) =>
      row.exercise_id === from &&
      row.alternative_exercise_id === to &&
      row.company_id === company_id,
  );
  return database.write('exercise_alternatives', {
    ...(known && { id: known.id }),
    exercise_id: from,
    alternative_exercise_id: to,
    company_id,
    times_used: Number(known?.times_used ?? 0) + 1,
  });
}

/** What a trainer changes from inside a session: the plan's targets, and the exercise. */
export const routes: RouteFamily = ({ database, reach, syncRows }) => [
  route('PUT /api/v2/staff/workout-exercises/:id', ({ request, params, caller }) => {
    reach.assert(caller, 'edit', 'workout_exercises');
    const { id, updated_at } = reach.row(caller, 'workout_exercises', params.id);
    const body = request.json();
    const prescription = record(body, 'prescription');
    // The caller sends the `updated_at` it last saw. If the row has changed since, the write is
    // refused, so newer targets are not overwritten.
    if (text(body, 'expected_updated_at') !== updated_at) throw versionConflict('The exercise');
    return json(database.write('workout_exercises', { id, prescription }));
  }),

  route(
    'POST /api/v2/workout-sessions/:sessionId/exercises/:entryId/swap',
    ({ request, params, caller }) => {
      reach.assert(caller, 'edit', ENTRIES);
      const body = request.json();
      const session = reach.row(caller, 'workout_sessions', params.sessionId);
      const entry = reach.row(caller, ENTRIES, params.entryId);
      // Both ids come from the path and are looked up separately, so this is what ties the entry
      // to the session.
      if (entry.workout_session_id !== session.id) throw notFound('Session exercise');
      const exercise = reach.row(caller, 'exercises', nonEmptyText(body, 'new_exercise_id'));
      // An activity has no `exercise_id`, so there would be no previous exercise to count or to
      // log.
      if (!entry.exercise_id) throw badRequest('An activity cannot be swapped');
      if (entry.exercise_id === exercise.id) throw badRequest('That is the current exercise');
      const reason_note = text.optional(body, 'reason_note') ?? null;

      // The writes of one swap belong together: the log refers to the alternative, and the moved
      // sets to the split entry.
      return database.together(() => {
        const split = splitOffCompletedSets(database, entry);
        // The variant belonged to the old exercise and is cleared. Volume and average are cleared
        // only if completed sets have left, since they described those. `entry` is read again
        // below for the previous exercise, so it must still hold the old values.
        const swapped = database.write(ENTRIES, {
          id: entry.id,
          exercise_id: exercise.id,
          equipment_variant_id: null,
          exercise_snapshot: { name: exercise.name },
          ...(split && { total_volume_kg: null, average_rpe: null }),
        });
        const { company_id, user_id } = session;
        const alternative = countAlternative(database, entry.exercise_id, exercise.id, company_id);
        const swap = {
          workout_session_exercise_id: entry.id,
          previous_exercise_id: entry.exercise_id,
          new_exercise_id: exercise.id,
        };
        // The time is that of the entry's own change, so log and entry agree.
        const log = database.write('exercise_swap_logs', {
          ...swap,
          user_id,
          company_id,
          workout_session_id: session.id,
          alternative_id: alternative.id,
          reason_note,
          swapped_at: swapped.updated_at,
        });
        // With a split both entries are sent, since the sets now hang on the new one; without one,
        // its id is null and the list of sets empty.
        return json({
          ...swap,
          swap_log_id: log.id,
          completed_sets_workout_session_exercise_id: split?.entry.id ?? null,
          ...syncRows.of({
            [ENTRIES]: split ? [split.entry, swapped] : [swapped],
            [SETS]: split?.sets ?? [],
            exercise_swap_logs: [log],
            exercise_alternatives: [alternative],
          }),
        });
      });
    },
  ),
];
