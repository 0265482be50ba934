import { asRecord, textOrNull } from '../core/guards';

export interface SwapFollowUp {
  /** The entry that continues with the new exercise. */
  readonly focusExerciseId: string | null;
  /** The entry that the server split off for the sets already completed. */
  readonly splitExerciseId: string | null;
}

export function swapFollowUp(response: unknown): SwapFollowUp {
  const swap = asRecord(response);
  return {
    focusExerciseId: textOrNull(swap.workout_session_exercise_id),
    splitExerciseId: textOrNull(swap.completed_sets_workout_session_exercise_id),
  };
}

/** By id, because the two halves of a split entry share their `order_index`. */
export const indexOfSessionExercise = (
  entries: readonly { readonly id: string }[],
  id: string | null | undefined,
): number => (id ? entries.findIndex((entry) => entry.id === id) : -1);
