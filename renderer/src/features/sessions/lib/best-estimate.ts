import type { TableRow } from '@shared/sdk/table-row';
import { liveSetE1RM } from '@shared/training/personal-records';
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

const idsOf = (rows: readonly { readonly id: string }[]) => rows.map(({ id }) => id);

/** What the client has achieved in all other entries of the same exercise on the same machine. */
export async function readBestEstimate(
  clientId: string,
  entry: TableRow<'workout_session_exercises'>,
): Promise<number> {
  const sessions = await fetchAllEntityRows('workoutSessions', {
    filters: [whereEquals('user_id', clientId)],
  });
  const entries = await fetchAllEntityRows('workoutSessionExercises', {
    filters: [
      whereEquals('exercise_id', entry.exercise_id),
      whereIn('workout_session_id', idsOf(sessions)),
    ],
  });
  const others = entries.filter(
    ({ id, equipment_variant_id }) =>
      id !== entry.id && (equipment_variant_id ?? null) === (entry.equipment_variant_id ?? null),
  );
  const sets = await fetchAllEntityRows('workoutSessionSets', {
    filters: [whereIn('workout_session_exercise_id', idsOf(others))],
  });
  return bestEstimateOf(sets);
}
