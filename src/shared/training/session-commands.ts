import type { UnknownRecord } from '../core/guards';
import type { TableRow } from '../sdk/table-row';

/** The planned exercise by which the client is asked next for one that they have performed. */
export interface SessionPrescriptionTarget {
  readonly exercise: TableRow<'workout_exercises'>;
  readonly planName: string;
  readonly workoutName: string;
  /** When a workout takes place that comes only once, as in a program. */
  readonly day: string | null;
  /** The unit in which the session's sets show their load. */
  readonly loadDisplayUnit: string;
}

export interface SessionPrescriptionUpdate {
  readonly sessionId: string;
  readonly sessionExerciseId: string;
  readonly prescription: UnknownRecord;
  /** Both as the editor loaded them. */
  readonly expectedUpdatedAt: string;
  readonly expectedLoadDisplayUnit: string;
}

export interface SessionSwapResult {
  /** The swapped entry, which keeps the open sets. */
  readonly workout_session_exercise_id?: unknown;
  /** A new entry with the sets that were already completed. */
  readonly completed_sets_workout_session_exercise_id?: unknown;
  readonly swap_log_id?: unknown;
}
