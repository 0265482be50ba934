import { TERMINAL_STATUSES } from '@shared/training/session-status';
import type { Where } from '../../persistence/reader/query';

/** `isSessionCompleted` as a condition on the mirror. */
export const COMPLETED_SESSIONS: Where<'workout_sessions'> = {
  anyOf: [
    { status: 'completed' },
    { completed_at: { not: null }, status: { notIn: TERMINAL_STATUSES } },
  ],
};
