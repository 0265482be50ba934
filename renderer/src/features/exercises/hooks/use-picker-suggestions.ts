/*
 * Supplies the short exercise lists offered before a search: substitutes for one exercise, and
 * those used in recent sessions. Both first obtain ids, from the server or from session entries,
 * and then load the exercises through the same details read.
 */
import { recentExerciseIds } from '@shared/exercises/picker';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { ipc } from '@/lib/ipc';
import { whereEquals, whereIn } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { useQuery } from '@/lib/query/view-query';
import { inOrderOf } from '../lib/catalog-reads';
import { useExerciseDetails } from './use-exercise-catalog';

const SUGGESTIONS = 5;
const RECENT_SESSIONS = 10;

/**
 * The ids carry the ranking, so the loaded details are put back in that order.
 */
const useRowsInOrder = (ids: readonly string[]) =>
  inOrderOf(ids, useExerciseDetails(ids).exercises);

/** The server's best substitutes. Offline there are none, and the list below still serves. */
export function useExerciseAlternatives(exerciseId: string | undefined) {
  const { data = [] } = useQuery({
    queryKey: queryKeys.exercises.alternatives(exerciseId),
    queryFn: async () => {
      const response = await ipc.workouts.getExerciseAlternatives(exerciseId ?? '', SUGGESTIONS);
      // A failed response becomes an empty list, so the query succeeds with no suggestions instead
      // of ending in an error.
      return (response.success && response.data) || [];
    },
    enabled: Boolean(exerciseId),
    staleTime: 0,
    meta: { background: true },
  });
  return useRowsInOrder(data.map(({ exercise_id }) => exercise_id));
}

/** From the client's last sessions, or from anybody's when no client is in scope. */
export function useRecentExercises(clientUserId: string | undefined, exceptId?: string) {
  const meta = { background: true };
  const sessions =
    useEntityPageAdvanced(
      'workoutSessions',
      {
        filters: clientUserId ? [whereEquals('user_id', clientUserId)] : [],
        orderBy: 'started_at',
        orderDir: 'DESC',
        limit: RECENT_SESSIONS,
      },
      { meta },
    ).data?.items ?? [];
  // Depends on the sessions read before it, and stays off while there are none to look up.
  const entries = useEntityPageAdvanced(
    'workoutSessionExercises',
    {
      filters: [
        whereIn(
          'workout_session_id',
          sessions.map(({ id }) => id),
        ),
      ],
      limit: 200,
    },
    { meta, allPages: true, enabled: sessions.length > 0 },
  );
  // The excluded exercise is dropped before the five are chosen, so it can't use up a place.
  const others = entries.data?.items.filter(({ exercise_id }) => exercise_id !== exceptId) ?? [];
  return useRowsInOrder(recentExerciseIds(sessions, others, SUGGESTIONS));
}
