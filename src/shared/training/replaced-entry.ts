import type { RowFields } from '../sdk/table-row';

/** What doesn't hold for an exercise in the place of another. Repetitions, effort and rest do. */
export const OUTDATED_TARGETS = {
  planned_weight_kg: null,
  planned_tempo: null,
  planned_metrics: null,
} as const;

type Entry = RowFields<'workout_session_exercises', 'id' | 'exercise_id' | 'planned_exercise_id'>;
type Swap = RowFields<'exercise_swap_logs', 'workout_session_exercise_id' | 'previous_exercise_id'>;

/** A swap moves the sets that are done to an entry of their own, at the same place of the plan. */
const placeOf = ({ id, planned_exercise_id }: Entry) => planned_exercise_id ?? id;

/**
 * Whether an entry is trained with another exercise than its targets were set for. The plan can't
 * tell, since it may have changed meanwhile. The session's swaps are given oldest first.
 */
export function isReplaced(
  entry: Entry,
  ofSession: readonly Entry[],
  swaps: readonly Swap[],
): boolean {
  const atPlace = ofSession.filter((each) => placeOf(each) === placeOf(entry)).map(({ id }) => id);
  const first = swaps.find((swap) => atPlace.includes(swap.workout_session_exercise_id ?? ''));
  // A wrong pick may have been taken back.
  return first !== undefined && first.previous_exercise_id !== entry.exercise_id;
}
