import { finiteOrNull, roundTo } from '@shared/core/numbers';
import type { TableRow } from '@shared/sdk/table-row';
import { normalizeStatus } from '@shared/training/session-status';
import { toSessionSetView } from '@shared/training/session-views';
import { setVolume } from '@shared/training/session-volume';
import type { EntityUpdates } from '@/lib/ipc';

type SetRow = TableRow<'workout_session_sets'>;
type Figure = number | null;

/** In kilograms. A planned weight is shown to the half pound, so it may come back this far off. */
const SHOWN_AS_EQUAL = 0.12;

function variance(actual: Figure, planned: Figure): Figure {
  if (actual === null || planned === null) return null;
  const difference = roundTo(actual - planned, 2);
  return Math.abs(difference) < SHOWN_AS_EQUAL ? 0 : difference;
}

/**
 * The stored figures that follow from an edit to a set. The review shows them as they are, so they
 * must not outlive the repetitions and the weight they were taken from.
 */
export function loggedFigures(stored: SetRow, updates: EntityUpdates<SetRow>) {
  const set = toSessionSetView({ ...stored, ...updates });
  const [movesReps, movesWeight] = ['actual_reps' in updates, 'actual_weight_kg' in updates];
  const isOtherWeight = set.actualWeightKg !== finiteOrNull(stored.actual_weight_kg);
  const isCompleted = normalizeStatus(set.status) === 'completed';
  return {
    ...((movesReps || movesWeight) && {
      volume_kg: setVolume(set.actualReps, set.actualWeightKg),
    }),
    // Only the server can tell it for the new weight.
    ...(isOtherWeight && { effective_load_kg: null }),
    ...(isCompleted && movesReps && { reps_variance: variance(set.actualReps, set.plannedReps) }),
    ...(isCompleted &&
      movesWeight && { weight_variance_kg: variance(set.actualWeightKg, set.plannedWeightKg) }),
  };
}
