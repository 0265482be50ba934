import { finiteOrNull } from '@shared/core/numbers';
import { dateOnly } from '@shared/days/civil-day';
import type { TableRow } from '@shared/sdk/table-row';
import { epley1RM, liveSetE1RM } from '@shared/training/personal-records';
import { toSessionSetView } from '@shared/training/session-views';
import { sessionVolumeCountsSet } from '@shared/training/session-volume';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereEquals, whereIn } from '@/lib/query/filters';

/** The best estimated one-rep maximum of the logged sets; 0 without any. */
export const bestEstimateOf = (sets: readonly TableRow<'workout_session_sets'>[]): number =>
  Math.max(
    0,
    ...sets.filter(sessionVolumeCountsSet).map((set) => liveSetE1RM(toSessionSetView(set)) ?? 0),
  );

/** Sorts sessions in time: one that was made up for late has kept the day it was planned for. */
const orderOf = (
  { scheduled_date, started_at }: TableRow<'workout_sessions'>,
  unknownStart: string,
) => started_at ?? `${dateOnly(scheduled_date)}${unknownStart}`;

const idsOf = (rows: readonly { readonly id: string }[]) => rows.map(({ id }) => id);

/**
 * What the client had achieved on the same exercise and machine before this entry, so that a record
 * stays one when it is beaten. A stored record may be older than the sessions that are still there.
 */
export async function readBestEstimate(
  session: TableRow<'workout_sessions'>,
  entry: TableRow<'workout_session_exercises'>,
): Promise<number> {
  const ofClient = whereEquals('user_id', session.user_id);
  const ofExercise = whereEquals('exercise_id', entry.exercise_id);
  const [sessions, records] = await Promise.all([
    fetchAllEntityRows('workoutSessions', { filters: [ofClient] }),
    fetchAllEntityRows('clientPersonalRecords', { filters: [ofClient, ofExercise] }),
  ]);
  const soFar = sessions.filter((each) => orderOf(each, '') <= orderOf(session, '~'));
  const entries = await fetchAllEntityRows('workoutSessionExercises', {
    filters: [ofExercise, whereIn('workout_session_id', idsOf(soFar))],
  });
  const isSameMachine = (row: { readonly equipment_variant_id?: string | null }) =>
    (row.equipment_variant_id ?? null) === (entry.equipment_variant_id ?? null);
  const others = entries.filter((row) => row.id !== entry.id && isSameMachine(row));
  const sets = await fetchAllEntityRows('workoutSessionSets', {
    filters: [whereIn('workout_session_exercise_id', idsOf(others))],
  });
  // The server takes over a record once its session is completed.
  const isSetSince = ({ achieved_at }: (typeof records)[number]) =>
    Date.parse(achieved_at ?? '') >= Date.parse(session.started_at ?? session.scheduled_date ?? '');
  const stored = records
    .filter((row) => isSameMachine(row) && !isSetSince(row))
    .map((row) =>
      epley1RM(finiteOrNull(row.max_weight_kg) ?? 0, finiteOrNull(row.reps_at_max) ?? 0),
    );
  return Math.max(bestEstimateOf(sets), ...stored);
}
