/** Workouts that only a watch recorded. */
import { groupBy } from '../core/group-by';
import { finiteOrNull, sum } from '../core/numbers';
import { localDay, workoutDayKey, type Zone } from '../days/client-day';
import { isSameRow } from '../days/past-rows';
import type { TableRow } from '../sdk/table-row';
import { withoutRepeats } from './recorded-twice';
import { isSessionCompleted } from './session-status';

type Session = TableRow<'workout_sessions'>;

export interface RecordedWorkout extends Session {
  /** The planned exercises that were recorded. */
  readonly entryIds: readonly string[];
}

/** The planned workout, and its contract, to which an exercise of a plan belongs. */
type PlannedOf = (entryId: string) => Pick<Session, 'workout_id' | 'client_contract_id'>;

const asSessions = (
  recordings: readonly TableRow<'external_workouts'>[],
  plannedOf: PlannedOf,
): RecordedWorkout[] =>
  recordings.flatMap((recording) => {
    const { id, user_id, title, started_at, ended_at, matched_entry_id } = recording;
    if (!matched_entry_id || recording.matched_session_id) return [];
    const seconds = finiteOrNull(recording.duration_s);
    return {
      ...plannedOf(matched_entry_id),
      id,
      user_id,
      name: title,
      status: 'completed',
      started_at,
      completed_at: ended_at ?? started_at,
      duration_minutes: seconds === null ? null : Math.round(seconds / 60),
      entryIds: [matched_entry_id],
    };
  });

/**
 * A recording that the client paired with a planned activity is that workout, done: it stands here
 * as the session that nobody logged. Several of one workout and day are its parts, as a recording is
 * of a workout that was logged that day, too.
 */
export function unloggedWorkouts(
  recordings: readonly TableRow<'external_workouts'>[],
  plannedOf: PlannedOf,
  sessions: readonly Session[],
  zone: Zone,
): RecordedWorkout[] {
  const logged = sessions
    .filter(isSessionCompleted)
    .map(({ workout_id, scheduled_date, started_at }) => ({
      workoutId: workout_id ?? '',
      // One that was done late counts for another day than that of its recording.
      days: [workoutDayKey(scheduled_date, started_at, zone), localDay(started_at, zone)],
    }));
  const paired = recordings.filter(({ matched_entry_id }) => matched_entry_id);
  const dayOf = ({ started_at }: Session) => localDay(started_at, zone);
  const workouts = groupBy(
    asSessions(withoutRepeats(paired), plannedOf),
    (part) => `${dayOf(part)} ${part.workout_id ?? part.id}`,
  );
  return [...workouts.values()].flatMap((parts) => {
    const [first] = parts;
    const isLogged = ({ workoutId, days }: (typeof logged)[number]) =>
      first && days.includes(dayOf(first)) && isSameRow(workoutId, first.workout_id ?? '');
    if (!first || (first.workout_id && logged.some(isLogged))) return [];
    return {
      ...first,
      duration_minutes: sum(parts.map((part) => finiteOrNull(part.duration_minutes) ?? 0)),
      entryIds: parts.flatMap(({ entryIds }) => entryIds),
    };
  });
}
