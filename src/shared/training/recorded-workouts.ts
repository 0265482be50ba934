/** Workouts that only a watch recorded. */
import { finiteOrNull } from '../core/numbers';
import type { TableRow } from '../sdk/table-row';

type Session = TableRow<'workout_sessions'>;

/**
 * A recording that the client paired with a planned activity is that workout, done: it stands here
 * as the session that nobody logged. One that belongs to a session already counts with it.
 */
export const recordedSessions = (
  recordings: readonly TableRow<'external_workouts'>[],
  planned?: (entryId: string) => Pick<Session, 'workout_id' | 'client_contract_id'>,
): Session[] =>
  recordings.flatMap((recording) => {
    const { id, user_id, title, started_at, ended_at, matched_entry_id } = recording;
    if (!matched_entry_id || recording.matched_session_id || recording.deleted_at) return [];
    const seconds = finiteOrNull(recording.duration_s);
    return {
      ...planned?.(matched_entry_id),
      id,
      user_id,
      name: title,
      status: 'completed',
      started_at,
      completed_at: ended_at ?? started_at,
      duration_minutes: seconds === null ? null : Math.round(seconds / 60),
    };
  });
