import { request } from '../member';

/** Workout sessions and occurrences. */
export const workoutSessionMembers = {
  getWorkoutSessionById: request<[sessionId: string], unknown>('workout-session:get-by-id'),
  getWorkoutSessionsByContract: request<[contractId: string], readonly unknown[]>(
    'workout-session:get-by-contract',
  ),
  getWorkoutComplianceStats: request<[contractId: string, start: string, end: string], unknown>(
    'workout-session:get-compliance-stats',
  ),
  getWorkoutProgressReport: request<[contractId: string, exerciseId?: string], readonly unknown[]>(
    'workout-session:get-progress-report',
  ),
  swapSessionExercise: request<
    [sessionId: string, sessionExerciseId: string, newExerciseId: string, reasonNote?: string],
    unknown
  >('workout-session:swap-exercise'),
  getSessionPrescriptionTarget: request<[sessionId: string, sessionExerciseId: string], unknown>(
    'workout-session:prescription-target',
  ),
  updateSessionPrescription: request<[input: unknown], unknown>(
    'workout-session:update-prescription',
  ),
  getWorkoutOccurrenceTarget: request<[identity: unknown], unknown>(
    'workout-occurrence:get-target',
  ),
  saveWorkoutOccurrence: request<[input: unknown], unknown>('workout-occurrence:save'),
};
