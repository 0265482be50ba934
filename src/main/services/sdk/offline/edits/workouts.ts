/*
 * Tells whether a session of the workout has been completed today. Today and the day of the
 * session are both taken in the zone that calendarOf gives, since near midnight another zone would
 * name another day.
 */
import { workoutDayKey } from '@shared/days/client-day';
import { isSessionCompleted } from '@shared/training/session-status';
import { rulesOf } from './edit-rules';

export const workouts = rulesOf<'workouts'>({
  isDoneToday(workout, { reader, calendarOf }) {
    const { today, zone } = calendarOf(workout);
    return reader
      .rows('workout_sessions', { where: { workout_id: workout.id } })
      .some(
        (session) =>
          isSessionCompleted(session) &&
          workoutDayKey(session.scheduled_date, session.started_at, zone) === today,
      );
  },
});
