/** What a swap in a session leaves of the sets that are still to be done. */
import { OUTDATED_TARGETS } from '@shared/training/replaced-entry';
import { normalizeStatus } from '@shared/training/session-status';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereEquals } from '@/lib/query/filters';
import { changeSet, type SetChange, type SetRow, type SetUpdates } from './session-writes';

const isDone = ({ status }: SetUpdates) => normalizeStatus(status) === 'completed';

/** The targets that don't hold for the exercise in the other's place. A load that was lifted keeps its unit. */
export const outdatedTargets = (
  set: SetRow,
  load_display_unit: SetRow['load_display_unit'] = null,
): SetUpdates => ({ ...OUTDATED_TARGETS, ...(!isDone(set) && { load_display_unit }) });

/** Outdated targets stay stored until the set is done: a wrong pick may be taken back, on a phone too. */
export const withoutTargets =
  (outdated: SetUpdates, how: SetChange): SetChange =>
  (stored) => {
    const updates = how({ ...stored, ...outdated });
    const isLifted = 'actual_weight_kg' in updates && isDone({ ...stored, ...updates });
    return isLifted ? { ...outdated, ...updates } : updates;
  };

/** What was typed into sets that were never done was meant for the exercise before a swap. */
export async function clearTypedLoads(sessionId: string, entryId: string) {
  const ofEntry = { filters: [whereEquals('workout_session_exercise_id', entryId)] };
  for (const set of await fetchAllEntityRows('workoutSessionSets', ofEntry))
    if (!isDone(set) && (set.actual_weight_kg || set.actual_metrics))
      await changeSet(sessionId, set.id, () => ({ actual_weight_kg: null, actual_metrics: null }));
}
