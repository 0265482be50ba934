import { plannedWorkouts, trainingOfClient } from '@shared/analytics/planned-days';
import { textOrNull } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { sum } from '@shared/core/numbers';
import { workoutDayKey, workoutStart } from '@shared/days/client-day';
import { isSameRow } from '@shared/days/past-rows';
import { isSessionCompleted, resolveSessionDisplayStatus } from '@shared/training/session-status';
import { workoutPrescriptionsForDate } from '@shared/training/workout-occurrence';
import type { CalendarEvent } from './calendar-event';
import {
  type Composition,
  detailLines,
  hhmm,
  overrideFor,
  overrideText,
  planStatus,
  unmet,
} from './composition';

function occurrencesOf(input: Composition) {
  const { clientId, workoutPlans, workouts, terms, from, to } = input;
  const training = trainingOfClient(clientId, workoutPlans, workouts);
  return plannedWorkouts({ ...training, terms }, from, to).map((planned) => {
    const override = overrideFor(input, 'workout', planned.day);
    const replacement =
      override?.mode === 'replace' && textOrNull(jsonRecord(override.payload).workout_id);
    return { ...planned, override, dueWorkoutId: replacement || planned.workout.id };
  });
}

type Occurrence = ReturnType<typeof occurrencesOf>[number];

function plannedEvent(
  input: Composition,
  { plan, workout, day, override, dueWorkoutId }: Occurrence,
): CalendarEvent {
  const { t } = input;
  const due = input.workouts.find(({ id }) => id === dueWorkoutId) ?? workout;
  const count = input.plannedExercises.filter(({ workout_id }) => workout_id === due.id).length;
  const time = hhmm(workout.scheduled_time);
  const isAdjusted =
    Object.keys(workoutPrescriptionsForDate(override?.payload, dueWorkoutId) ?? {}).length > 0;
  return {
    id: `workout-plan-${workout.id}-${day}`,
    category: 'workout',
    source: 'plan',
    dayKey: day,
    title: due.name || t('clients.calendar.eventWorkoutPlanned'),
    subtitle: count > 0 ? t('clients.calendar.detail.exerciseCount', { count }) : time,
    time,
    status: planStatus(override),
    entityId: workout.id,
    occurrenceWorkoutId: dueWorkoutId,
    outcomes: [unmet(input, day, override)],
    lines: () =>
      detailLines(input, [
        ['workout', due.name],
        ['insteadOf', due !== workout && workout.name],
        ['plan', plan.name],
        ['exercises', count],
        ['targets', isAdjusted && t('clients.calendar.detail.adjusted')],
        ['time', time],
        ['note', due.notes],
        ['override', overrideText(input, override)],
      ]),
  };
}

/** Sessions merge with the day's occurrences by workout id alone: a bonus workout judges no day. */
export function workoutEvents(input: Composition): CalendarEvent[] {
  const { t, timeZone } = input;
  const sessions = input.sessions.flatMap((session) => {
    const day = workoutDayKey(session.scheduled_date, session.started_at, timeZone);
    return day ? { session, day } : [];
  });
  const attempted = occurrencesOf(input).map((occurrence) => ({
    occurrence,
    attempts: sessions
      .filter(
        ({ session, day }) =>
          day === occurrence.day &&
          [occurrence.workout.id, occurrence.dueWorkoutId].some((id) =>
            isSameRow(id, session.workout_id ?? ''),
          ),
      )
      .map(({ session }) => session),
  }));

  const performed = sessions.map(({ session, day }): CalendarEvent => {
    const paired = attempted.find(({ attempts }) => attempts.includes(session));
    // One attempt speaks for the day: that which was completed, however many were broken off.
    const isDecisive =
      paired && session === (paired.attempts.find(isSessionCompleted) ?? paired.attempts[0]);
    const { exercises } = session;
    const done = sum(exercises.map(({ setsDone }) => setsDone));
    const total = sum(exercises.map(({ setsTotal }) => setsTotal));
    const status = resolveSessionDisplayStatus(session);
    const isDone = status === 'completed';
    return {
      id: `workout-actual-${session.id}`,
      category: 'workout',
      source: 'actual',
      dayKey: day,
      title: session.name || t('workouts.session.workoutSession'),
      subtitle: total > 0 ? t('clients.calendar.comparison.sets', { done, total }) : undefined,
      time:
        workoutStart(session.scheduled_date, session.started_at, timeZone) === null
          ? undefined
          : hhmm(session.started_at, input.clockZone),
      status,
      entityId: session.id,
      isRecording: session.isRecording,
      ...(paired && {
        comparison: { actual: done, planned: total, isMet: isDone && done >= total },
      }),
      ...(isDecisive && {
        // Nothing was due on a skipped day, so that what was done there isn't planned training either.
        outcomes: [
          isDone && paired.occurrence.override?.mode !== 'skip'
            ? 'hit'
            : unmet(input, day, paired.occurrence.override),
        ],
      }),
      lines: () => detailLines(input, [['plan', paired?.occurrence.plan.name]]),
      items: () =>
        exercises.map(({ id, name, status, setsDone: done, setsTotal: total }) => ({
          id,
          title: name ?? t('clients.sessionDetail.unnamedExercise'),
          meta: t('clients.calendar.comparison.sets', { done, total }),
          status,
        })),
    };
  });
  return [
    ...performed,
    ...attempted
      .filter(({ attempts }) => attempts.length === 0)
      .map(({ occurrence }) => plannedEvent(input, occurrence)),
  ];
}
