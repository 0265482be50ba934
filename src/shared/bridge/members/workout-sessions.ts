/*
 * Declares the requests for workout sessions and for workout occurrences, which use separate
 * channel prefixes. Reading and updating a session's prescription both answer with a
 * SessionPrescriptionTarget, so the reply to an update can take the place of the one read before.
 * Saving an occurrence returns a `day_overrides` row, not a `workout_sessions` row.
 */
import type { TableRow } from '../../sdk/table-row';
import type {
  SessionPrescriptionTarget,
  SessionPrescriptionUpdate,
  SessionSwapResult,
} from '../../training/session-commands';
import type { ComplianceStats, ProgressEntry, SessionDetail } from '../../training/session-reports';
import type {
  WorkoutOccurrenceIdentity,
  WorkoutOccurrenceSaveInput,
  WorkoutOccurrenceTarget,
} from '../../training/workout-occurrence';
import { request } from '../member';

/**
 * The ids are plain strings, so the compiler won't notice two of them in the wrong order.
 * swapSessionExercise takes the session, then the entry within that session, then the exercise
 * that replaces it; the compliance request likewise depends on `start` coming before `end`.
 */
export const workoutSessionMembers = {
  getWorkoutSessionById: request<[sessionId: string], SessionDetail>('workout-session:get-by-id'),
  getWorkoutSessionsByContract: request<
    [contractId: string],
    readonly TableRow<'workout_sessions'>[]
  >('workout-session:get-by-contract'),
  getWorkoutComplianceStats: request<
    [contractId: string, start: string, end: string],
    ComplianceStats
  >('workout-session:get-compliance-stats'),
  getWorkoutProgressReport: request<
    [contractId: string, exerciseId?: string],
    readonly ProgressEntry[]
  >('workout-session:get-progress-report'),
  swapSessionExercise: request<
    [sessionId: string, sessionExerciseId: string, newExerciseId: string, reasonNote?: string],
    SessionSwapResult
  >('workout-session:swap-exercise'),
  getSessionPrescriptionTarget: request<
    [sessionId: string, sessionExerciseId: string],
    SessionPrescriptionTarget
  >('workout-session:prescription-target'),
  updateSessionPrescription: request<[input: SessionPrescriptionUpdate], SessionPrescriptionTarget>(
    'workout-session:update-prescription',
  ),
  getWorkoutOccurrenceTarget: request<
    [identity: WorkoutOccurrenceIdentity],
    WorkoutOccurrenceTarget
  >('workout-occurrence:get-target'),
  saveWorkoutOccurrence: request<[input: WorkoutOccurrenceSaveInput], TableRow<'day_overrides'>>(
    'workout-occurrence:save',
  ),
};
