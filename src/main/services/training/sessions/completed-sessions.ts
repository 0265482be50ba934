import { dateOnly } from '@shared/days/civil-day';
import { TERMINAL_STATUSES } from '@shared/training/session-status';
import type { Where } from '../../persistence/reader/query';

/** `isSessionCompleted` as a condition on the mirror. */
export const COMPLETED_SESSIONS: Where<'workout_sessions'> = {
  anyOf: [
    { status: 'completed' },
    { completed_at: { not: null }, status: { notIn: TERMINAL_STATUSES } },
  ],
};

/**
 * The sessions that took place since an instant. One that was entered later has a day but no start,
 * and a query of its own, so that both can use an index.
 */
export const sessionsSince = (since: string): readonly Where<'workout_sessions'>[] => [
  { started_at: { gte: since } },
  { ...COMPLETED_SESSIONS, started_at: null, scheduled_date: { gte: dateOnly(since) ?? since } },
];
