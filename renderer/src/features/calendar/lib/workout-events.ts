/*
 * Turns logged sessions and the plan's workout days into calendar events. Sessions are dated
 * first; each planned occurrence then gathers the sessions of its own day and finds a completed
 * one from another day that counts for it. A dated session yields an actual event, and an
 * occurrence yields a planned one if no session of its own falls on its day. An occurrence passes
 * its outcome to a single event, so repeated attempts don't weigh twice in the day's tone.
 */
import {
  exceptionsByDay,
  withUnjudgedDays,
  workoutExceptions,
} from '@shared/contracts/day-overrides';
import { sum } from '@shared/core/numbers';
import { addDays } from '@shared/days/civil-day';
import { workoutDayKey, workoutStart } from '@shared/days/client-day';
import { countedWorkouts, DAYS_AROUND } from '@shared/training/counted-workouts';
import { isDueWorkout, plannedWorkouts } from '@shared/training/planned-days';
import { isSessionCompleted, resolveSessionDisplayStatus } from '@shared/training/session-status';
import { performedName } from '@shared/training/session-views';
import { formatWeekdayDayMonth } from '@/lib/format';
import type { CalendarEvent } from './calendar-event';
import {
  adjustsSets,
  type Composition,
  detailLines,
  hhmm,
  outcomeOf,
  overrideText,
  planStatus,
} from './composition';

type DatedSession = ReturnType<typeof datedSessions>[number];

/**
 * Sessions for which no day can be told are dropped here and appear nowhere in the calendar. The
 * workout id is repeated beside the session because isThis reads it there, also on the entries
 * that countedWorkouts hands back.
 */
const datedSessions = ({ sessions, timeZone }: Composition) =>
  sessions.flatMap((session) => {
    const day = workoutDayKey(session.scheduled_date, session.started_at, timeZone);
    return day ? { session, workout_id: session.workout_id, day } : [];
  });

/**
 * Joins the plan's days with the sessions in two ways: attempts are those on the day itself,
 * completed or not; doneOn is the day of a completed one made elsewhere. A workout due on Tuesday
 * and done on Thursday gives Tuesday's occurrence no attempts and Thursday as doneOn.
 */
function occurrencesOf(input: Composition, sessions: readonly DatedSession[]) {
  const { clientId, workoutPlans, workouts, overrides, timeZone, from, to } = input;
  const exceptions = exceptionsByDay(overrides, 'workout');
  // Exceptions are prepared for more days than are shown, so that a session near the edge of the
  // range can count for a day beyond it, or the other way round. The occurrences themselves keep
  // to from and to.
  const around = [addDays(from, -DAYS_AROUND), addDays(to, DAYS_AROUND)] as const;
  const training = {
    ...{ clientId, plans: workoutPlans, workouts, timeZone },
    ...workoutExceptions(withUnjudgedDays(overrides, input, ...around)),
  };
  // A session that was broken off can't stand in for another day, so it is left out before
  // counting. It remains among the attempts of its own day.
  const counted = countedWorkouts(
    training,
    sessions.filter(({ session }) => isSessionCompleted(session)),
  );
  return plannedWorkouts(training, from, to).map((planned) => {
    const { day } = planned;
    const isThis = ({ workout_id }: DatedSession) => isDueWorkout(planned, workout_id);
    return {
      ...planned,
      override: exceptions.get(day),
      /** On its own day. */
      attempts: sessions
        .filter((session) => session.day === day && isThis(session))
        .map(({ session }) => session),
      /** The other day on which it was done. */
      doneOn: counted.find(
        (other) => other.day === day && other.workout.day !== day && isThis(other.workout),
      )?.workout.day,
    };
  });
}

type Occurrence = ReturnType<typeof occurrencesOf>[number];

/**
 * For an occurrence without a session on its day. It can still be done: with doneOn set, the
 * outcome is a hit, though the event stays a plan.
 */
function plannedEvent(
  input: Composition,
  { plan, workout, day, override, insteadOf, doneOn }: Occurrence,
): CalendarEvent {
  const { t } = input;
  // A replacement keeps the time and entityId of the first workout it stands for, while title and
  // occurrenceWorkoutId are its own. Without a replacement both come from the workout itself.
  const [replaced] = insteadOf;
  // What a workout held on a past day isn't kept.
  const entries = day < input.today ? [] : input.plannedExercises;
  // 0 on past days, so the subtitle falls back to the time and detailLines drops the line for the
  // exercises.
  const count = entries.filter(({ workout_id }) => workout_id === workout.id).length;
  const time = hhmm((replaced?.workout ?? workout).scheduled_time);
  const former = insteadOf.map((each) => each.workout.name).join(', ');
  return {
    id: `workout-plan-${workout.id}-${day}`,
    category: 'workout',
    source: 'plan',
    dayKey: day,
    title: workout.name || t('clients.calendar.eventWorkoutPlanned'),
    subtitle: former
      ? `${t('clients.calendar.detail.insteadOf')}: ${former}`
      : count > 0
        ? t('clients.calendar.detail.exerciseCount', { count })
        : time,
    time,
    status: planStatus(override),
    entityId: (replaced?.workout ?? workout).id,
    occurrenceWorkoutId: workout.id,
    outcomes: [outcomeOf(input, day, Boolean(doneOn), override)],
    lines: () =>
      detailLines(input, [
        ['workout', workout.name],
        ['doneOn', doneOn && formatWeekdayDayMonth(doneOn)],
        ['insteadOf', former],
        ['plan', plan.name],
        ['exercises', count],
        [
          'targets',
          adjustsSets(input, override, workout.id) && t('clients.calendar.detail.adjusted'),
        ],
        ['time', time],
        ['note', workout.notes],
        ['override', overrideText(input, override)],
      ]),
  };
}

/** Sessions merge with the day's occurrences by workout id alone: a bonus workout judges no day. */
export function workoutEvents(input: Composition): CalendarEvent[] {
  // Sessions are dated once and the same list is used for both steps: the pairing below compares
  // session objects by identity, so copies would match no attempt.
  const { t, locale, timeZone } = input;
  const sessions = datedSessions(input);
  const occurrences = occurrencesOf(input, sessions);

  const performed = sessions.map(({ session, day }): CalendarEvent => {
    // Undefined for a session that no occurrence of its day asks for. It is still shown, but
    // without comparison or outcomes.
    const paired = occurrences.find(({ attempts }) => attempts.includes(session));
    // One attempt speaks for the day: that which was completed, however many were broken off.
    const isDecisive =
      paired && session === (paired.attempts.find(isSessionCompleted) ?? paired.attempts[0]);
    // Of a broken-off session and a completed one, the completed one carries the outcome; if none
    // is completed, the first attempt does. The sums cover all its exercises: 3 of 4 sets and 2 of
    // 2 read as 5 of 6, which isn't met even when the session is completed.
    const { exercises } = session;
    const done = sum(exercises.map(({ setsDone }) => setsDone));
    const total = sum(exercises.map(({ setsTotal }) => setsTotal));
    const status = resolveSessionDisplayStatus(session);
    // A broken-off attempt still yields a hit if the occurrence was done on another day, as doneOn
    // is taken into account beside this.
    const isDone = status === 'completed';
    return {
      id: `workout-actual-${session.id}`,
      category: 'workout',
      source: 'actual',
      dayKey: day,
      title: session.name || t('workouts.session.workoutSession'),
      subtitle:
        total > 0 ? t('clients.calendar.comparison.sets', { done, count: total }) : undefined,
      time:
        workoutStart(day, session.started_at, timeZone) === null
          ? undefined
          : hhmm(session.started_at, input.clockZone),
      status,
      entityId: session.id,
      isRecording: session.isRecording,
      ...(paired && {
        comparison: { actual: done, planned: total, isMet: isDone && done >= total },
      }),
      ...(isDecisive && {
        outcomes: [outcomeOf(input, day, isDone || Boolean(paired.doneOn), paired.override)],
      }),
      lines: () => detailLines(input, [['plan', paired?.plan.name]]),
      // Here done and total are those of the single exercise and hide the sums of the session.
      items: () =>
        exercises.map(({ id, snapshot, name, status, setsDone: done, setsTotal: total }) => ({
          id,
          title:
            performedName(snapshot, locale) ?? name ?? t('clients.sessionDetail.unnamedExercise'),
          meta: t('clients.calendar.comparison.sets', { done, count: total }),
          status,
        })),
    };
  });
  // An occurrence with attempts is already shown by its sessions; a planned event as well would
  // put it on the day twice.
  return [
    ...performed,
    ...occurrences
      .filter(({ attempts }) => attempts.length === 0)
      .map((occurrence) => plannedEvent(input, occurrence)),
  ];
}
