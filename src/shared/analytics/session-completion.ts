import type { WorkoutAnalytics } from './client-analytics';

/** The share of the sessions that a client has begun: those broken off are part of its basis. */
export function sessionCompletion({
  summary,
  patterns,
}: Pick<WorkoutAnalytics, 'summary' | 'patterns'>) {
  const begun = summary.totalSessions + patterns.incompleteWorkouts;
  return { begun, rate: begun > 0 ? summary.adherenceRate : null };
}
