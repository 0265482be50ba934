/** What a swap in a session leaves of the sets that are still to be done. */
import { OUTDATED_TARGETS } from '@shared/training/replaced-entry';
import { normalizeStatus } from '@shared/training/session-status';
import { changedFields } from '@/lib/changed-fields';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereEquals } from '@/lib/query/filters';
import { changeSet, type SetChange, type SetRow, type SetUpdates } from './session-writes';

/** By set: the targets that have given way to a load of another exercise. */
const formerTargets = new Map<string, SetUpdates>();

/** The targets that don't hold for the exercise in the other's place. A load that was entered keeps its unit. */
export const outdatedTargets = (
  set: SetRow,
  load_display_unit: SetRow['load_display_unit'] = null,
): SetUpdates => ({ ...OUTDATED_TARGETS, ...(!set.actual_weight_kg && { load_display_unit }) });

/** Outdated targets stay stored until a load is entered: a wrong pick may be taken back. */
export const withoutTargets =
  (outdated: SetUpdates, how: SetChange): SetChange =>
  (stored) => {
    const updates = how({ ...stored, ...outdated });
    if (!('actual_weight_kg' in updates)) return updates;
    const former = changedFields(stored, { ...stored, ...outdated });
    formerTargets.set(stored.id, { ...former, ...formerTargets.get(stored.id) });
    return { ...outdated, ...updates };
  };

/** What was typed into sets that were never done was meant for the exercise before a swap. */
export async function clearTypedLoads(sessionId: string, entryId: string) {
  const ofEntry = { filters: [whereEquals('workout_session_exercise_id', entryId)] };
  for (const set of await fetchAllEntityRows('workoutSessionSets', ofEntry)) {
    const former = formerTargets.get(set.id);
    const hasLoad = former || set.actual_weight_kg || set.actual_metrics;
    if (!hasLoad || normalizeStatus(set.status) === 'completed') continue;
    const cleared = { actual_weight_kg: null, actual_metrics: null, ...former };
    await changeSet(sessionId, set.id, () => cleared);
    formerTargets.delete(set.id);
  }
}
