/** What a client has trained and was to train. */
import { completedWorkouts } from '@shared/analytics/adherence';
import { workoutExceptions } from '@shared/contracts/day-overrides';
import { groupBy } from '@shared/core/group-by';
import { asRecord, textOrNull } from '@shared/core/guards';
import { finiteOrNull, percentOf } from '@shared/core/numbers';
import { dateOnly } from '@shared/days/civil-day';
import { workoutDayKey } from '@shared/days/client-day';
import { isDueWorkout, plannedWorkouts } from '@shared/training/planned-days';
import { unloggedWorkouts } from '@shared/training/recorded-workouts';
import { sessionVolumeCountsSet } from '@shared/training/session-volume';
import { minus } from './figures';
import type { Subject } from './subject';

/**
 * Gives each completed session the local day it counts for, which the callers use to match it to a
 * window. A session whose day can't be told is kept with a fallback value, not dropped here.
 */
export const completedSessions = (subject: Subject) =>
  subject
    .rows('workout_sessions')
    .filter(({ status }) => status === 'completed')
    .map((session) => ({
      ...session,
      day: workoutDayKey(session.scheduled_date, session.started_at, subject.zone) ?? '',
    }));

/** Every working set of the completed sessions, in the order in which they were done. */
export function workingSets(subject: Subject) {
  // Holds completed sessions only, which is how sets of other sessions are left out: their lookup
  // below finds nothing.
  const sessions = new Map(completedSessions(subject).map((session) => [session.id, session]));
  const exercises = new Map(subject.rows('workout_session_exercises').map((row) => [row.id, row]));
  // The sort comes before the join because callers depend on the order: the running best of each
  // exercise and the trend of rests within a session are both read off in one pass. The times are
  // compared as text, so they need one common format.
  return subject
    .rows('workout_session_sets')
    .filter(sessionVolumeCountsSet)
    .sort((a, b) => String(a.completed_at).localeCompare(String(b.completed_at)))
    .flatMap((set) => {
      const exercise = exercises.get(set.workout_session_exercise_id ?? '');
      const session = sessions.get(exercise?.workout_session_id ?? '');
      if (!exercise?.exercise_id || !session) return [];
      const [rpe, plannedRpe] = [finiteOrNull(set.actual_rpe), finiteOrNull(set.planned_rpe)];
      // The gap is positive when a set felt harder than planned: 9 reported against 8 planned
      // gives 1. It is null unless both figures are there.
      return {
        day: session.day,
        sessionId: session.id,
        exercise_id: exercise.exercise_id,
        exercise_name: textOrNull(asRecord(exercise.exercise_snapshot).name) ?? '',
        kg: finiteOrNull(set.actual_weight_kg),
        plannedKg: finiteOrNull(set.planned_weight_kg),
        reps: finiteOrNull(set.actual_reps),
        plannedReps: finiteOrNull(set.planned_reps),
        rest: finiteOrNull(set.actual_rest_seconds),
        plannedRest: finiteOrNull(set.planned_rest_seconds),
        rpe,
        plannedRpe,
        rpeGap: minus(rpe, plannedRpe),
      };
    });
}

export type WorkingSet = ReturnType<typeof workingSets>[number];

/** The planned days among `days`, for each workout and for all, and a way to grade any of them. */
export function trainingSchedule(subject: Subject, days: readonly string[]) {
  const plans = subject.rows('workout_plans');
  // A filter passed to `rows` replaces its usual match on `user_id`, so the workouts are found
  // through the client's plans instead.
  const workouts = subject.rows('workouts', (row) =>
    plans.some(({ id }) => id === row.workout_plan_id),
  );
  const recordings = subject.rows('external_workouts');
  // A recording points to an exercise entry of a plan. Only the entries so referenced are loaded,
  // and `plannedOf` leads from an entry to its workout, or to undefined if there is none.
  const entryIds = new Set<unknown>(recordings.map((row) => row.matched_entry_id));
  const entries = subject.rows('workout_exercises', ({ id }) => entryIds.has(id));
  const plannedOf = (entryId: string) => ({
    workout_id: entries.find(({ id }) => id === entryId)?.workout_id,
  });
  const training = {
    clientId: subject.id,
    plans,
    workouts,
    ...workoutExceptions(subject.exceptions(days)),
    timeZone: subject.zone,
  };
  const logged = subject.rows('workout_sessions');
  // Logged sessions and recordings both feed the completed workouts, so a day can count as trained
  // without a logged session.
  const done = [...logged, ...unloggedWorkouts(recordings, plannedOf, logged, subject.zone)];
  const completed = completedWorkouts(training, done);
  const trained = new Set(completed.map(({ day }) => day));
  const excused = new Set(training.skipDates.map(dateOnly));
  // The plan is laid out over the whole range from the first to the last of `days`, which must
  // therefore be in order; the filter then removes days in between that weren't asked for. With no
  // days the range falls back to today, and the filter empties it.
  const planned = plannedWorkouts(
    training,
    days[0] ?? subject.today,
    days.at(-1) ?? subject.today,
  ).filter(({ day }) => days.includes(day));
  // Two workouts planned for one day count as one planned day.
  const daysOf = (some: typeof planned) => [...new Set(some.map(({ day }) => day))];

  // Stricter than `trained`: the workout done on that day must be the one that was due.
  const isDone = (due: (typeof planned)[number]) =>
    completed.some(({ day, workout }) => day === due.day && isDueWorkout(due, workout.workout_id));

  /** Any training counts for a day, unless the days of one workout are graded by `done`. */
  function grade(planned: readonly string[], done: ReadonlySet<string> = trained) {
    // Excused days leave the count before anything is graded, even if the client trained on them.
    // Of 10 planned days with 1 excused and 7 of the others trained, 9 are scheduled, 7 completed
    // and 2 missed.
    const due = planned.filter((day) => !excused.has(day));
    const completed = due.filter((day) => done.has(day)).length;
    const missed = due.length - completed;
    return {
      scheduled: due.length,
      completed,
      missed,
      excused_skips: planned.length - due.length,
      miss_rate_pct: percentOf(missed, due.length),
    };
  }
  return {
    planned: daysOf(planned),
    // By name: a program has a workout of its own for the same day of each week.
    byPlanDay: [...groupBy(planned, ({ workout }) => workout.name ?? '')].map(([name, some]) => ({
      name,
      planned: daysOf(some),
      done: new Set(daysOf(some.filter(isDone))),
    })),
    grade,
  };
}
