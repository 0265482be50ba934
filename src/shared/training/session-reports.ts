/*
 * Computes report figures from session rows: how many sessions were completed and how long they
 * took, and what one exercise amounted to in sets, repetitions, volume and weight. The two
 * calculations don't depend on each other, keep no state and leave rounding to the caller.
 */
import { finiteOrNull, sum } from '../core/numbers';
import type { TableRow } from '../sdk/table-row';
import { isKilogramDenominated } from './load-units';
import { resolveSessionDisplayStatus } from './session-status';
import { sessionVolumeCountsSet } from './session-volume';

type Session = TableRow<'workout_sessions'>;
type SessionExercise = TableRow<'workout_session_exercises'>;
type SessionSet = TableRow<'workout_session_sets'>;

export interface SessionDetail {
  readonly session: Session;
  readonly exercises: readonly (SessionExercise & {
    readonly sets: readonly SessionSet[];
    readonly exerciseDetails?: TableRow<'exercises'>;
  })[];
}

export interface ComplianceStats {
  readonly totalSessions: number;
  readonly completedSessions: number;
  readonly abandonedSessions: number;
  readonly inProgressSessions: number;
  /** In percent, not rounded. */
  readonly completionRate: number;
  readonly averageDurationMs: number;
  readonly totalWorkoutTimeMs: number;
}

export function complianceOf(sessions: readonly Session[]): ComplianceStats {
  // Compares the resolved status, not the stored column. A session that resolves to none of the
  // three statuses counted here still counts in `totalSessions` and so lowers the completion rate.
  const withStatus = (status: string) =>
    sessions.filter((session) => resolveSessionDisplayStatus(session) === status);
  const completed = withStatus('completed');
  // A missing or unreadable timestamp parses to NaN and is filtered out, so that session counts as
  // completed but not in the average.
  const durations = completed
    .map(
      ({ started_at, completed_at }) =>
        Date.parse(completed_at ?? '') - Date.parse(started_at ?? ''),
    )
    .filter(Number.isFinite);
  // A session that ends before it starts counts as 0 but stays in the divisor: one hour and minus
  // one minute average 30 minutes.
  const totalWorkoutTimeMs = sum(durations.map((duration) => Math.max(duration, 0)));
  return {
    totalSessions: sessions.length,
    completedSessions: completed.length,
    abandonedSessions: withStatus('abandoned').length,
    inProgressSessions: withStatus('in_progress').length,
    completionRate: sessions.length === 0 ? 0 : (completed.length / sessions.length) * 100,
    averageDurationMs: durations.length === 0 ? 0 : totalWorkoutTimeMs / durations.length,
    totalWorkoutTimeMs,
  };
}

export interface ExerciseFigures {
  readonly totalSets: number;
  readonly totalReps: number;
  /** In kilograms, like `maxWeight`. */
  readonly totalVolume: number;
  readonly maxWeight: number;
  /**
   * Taken from the stored entry alone, never worked out from the sets.
   */
  readonly averageRpe: number | null;
}

/** One exercise of one completed session. */
export interface ProgressEntry extends ExerciseFigures {
  readonly sessionDate: string | null;
  readonly sessionId?: string;
  readonly exerciseId?: string;
  readonly exerciseName?: string;
}

type LoggedSet = Omit<SessionSet, 'id'>;

/**
 * Missing repetitions count as 0, as does a missing weight below, so a set of 10 without a weight
 * adds 10 repetitions and no volume.
 */
export const repsOf = (set: LoggedSet) => finiteOrNull(set.actual_reps) ?? 0;
export const weightOf = (set: LoggedSet) => finiteOrNull(set.actual_weight_kg) ?? 0;

/** A stored volume wins over the sets, even a stored 0. */
export function exerciseFigures(
  entry: SessionExercise,
  sets: readonly LoggedSet[],
): ExerciseFigures {
  // Serves `maxWeight` only: volume picks its sets by `sessionVolumeCountsSet`, and the counts of
  // sets and repetitions take them all. Without a set in kilograms the maximum is 0.
  const inKilograms = sets.filter((set) => isKilogramDenominated(set.load_display_unit));
  return {
    totalSets: sets.length,
    totalReps: sum(sets.map(repsOf)),
    totalVolume:
      finiteOrNull(entry.total_volume_kg) ??
      sum(sets.filter(sessionVolumeCountsSet).map((set) => weightOf(set) * repsOf(set))),
    maxWeight: Math.max(0, ...inKilograms.map(weightOf)),
    averageRpe: finiteOrNull(entry.average_rpe),
  };
}
