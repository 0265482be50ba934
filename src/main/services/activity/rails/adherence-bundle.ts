/*
 * Loads a client's plans, sessions, diary totals and supplement data for one range and grades them
 * by day or by window. loadAdherenceBundle reads the plans first, since the workouts are looked up
 * by their ids, and keeps the results in closures. The methods it returns make no reads of their
 * own, so a range asked of them has to lie within the loaded one: days beyond it would lack their
 * diary and overrides.
 */
import type { WindowAdherence } from '@shared/activity/status-rail';
import {
  computeNutritionAdherence,
  gradeDoses,
  gradeTrainingDays,
  trainedDays,
} from '@shared/analytics/adherence';
import { windowFromRange } from '@shared/analytics/adherence-window';
import { excusedDays, workoutExceptions } from '@shared/contracts/day-overrides';
import { groupBy } from '@shared/core/group-by';
import { percentOf } from '@shared/core/numbers';
import { addDays, dateOnly, eachDay } from '@shared/days/civil-day';
import { workoutDayBy } from '@shared/days/client-day';
import { formsInForce } from '@shared/nutrition/plan-terms';
import type { TableRow } from '@shared/sdk/table-row';
import { supplementDayCounter } from '@shared/supplements/dose-slots';
import { DAYS_AROUND } from '@shared/training/counted-workouts';
import { buildPlannedDayIndex, isAssignedPlan } from '@shared/training/planned-days';
import { z } from 'zod';
import { ofClient } from '../../persistence/reader/of-client';
import { readWorkouts } from '../../training/sessions/recorded-sessions';
import { type ClientFrame, duringDays } from '../client-frame';
import { dayOverrides, supplementCompletionsInRange, supplementSchedule } from '../schedule-reads';

export type DatedSession = TableRow<'workout_sessions'> & {
  /**
   * The day the session counts for, which isn't always its scheduled_date: a workout done ahead of
   * time counts on the day it was started.
   */
  readonly day: string;
  /** Only a watch recorded it, so it has no page. */
  readonly isRecording: boolean;
};

/**
 * Both ends are included. Days are text such as 2026-08-10, so comparing them as strings also
 * compares them in time.
 */
export interface DayRange {
  readonly start: string;
  readonly end: string;
}

/** A client's rows of a range, loaded once, so that no two figures of a request can disagree. */
export interface AdherenceBundle {
  /** In any status. */
  sessionsIn(range: DayRange): DatedSession[];
  /** Only the days with a diary entry. */
  readonly kcalByDay: ReadonlyMap<string, number>;
  /** With `today`, that day and later ones aren't graded. */
  adherenceForRange(range: DayRange, today?: string): WindowAdherence;
  /** Each day's own percentages. */
  ratesByDay(days: readonly string[]): Record<keyof WindowAdherence, number | null>[];
}

/**
 * withPast also asks for former states of the plans, which the bundle needs to grade days gone by.
 */
const workoutPlansOf = ({ reader, userId }: ClientFrame, withPast = false) =>
  reader.rows('workout_plans', {
    withPast,
    where: ofClient(reader, userId),
    // The blocks of a programme are published together.
    orderBy: { published_at: 'desc', start_date: 'asc' },
  });

/**
 * Current rows only, narrowed to those that isAssignedPlan accepts for this client. The bundle
 * hands its own unfiltered list, past rows included, to the grading functions.
 */
export const workoutPlans = (client: ClientFrame) =>
  workoutPlansOf(client).filter((plan) => isAssignedPlan(plan, client.userId));

/**
 * The range goes to readWorkouts in two forms, as plain days and through duringDays, because a
 * session has both a scheduled day and a start time. The day worked out afterwards isn't checked
 * against the range again; sessionsIn does that by looking sessions up by day.
 */
export function sessionsInRange(client: ClientFrame, { start, end }: DayRange) {
  const { reader, userId, timeZone, today } = client;
  const days = { gte: start, lte: end };
  const during = duringDays(client, start, end);
  const { logged, recorded } = readWorkouts(reader, userId, days, during);
  const dated = (sessions: readonly TableRow<'workout_sessions'>[], isRecording: boolean) =>
    sessions.flatMap((session): DatedSession[] => {
      // A session that can't be given a day has no place in any range, so the empty list makes
      // flatMap drop it.
      const day = workoutDayBy(today, session.scheduled_date, session.started_at, timeZone);
      return day === null ? [] : [{ ...session, day, isRecording }];
    });
  return [...dated(logged, false), ...dated(recorded, true)];
}

/**
 * substr cuts a time off entry_date, so that 2026-08-11T08:00:00Z is summed under 2026-08-11.
 * total() yields 0.0 where sum() would yield NULL, which the row schema would refuse. A day whose
 * entries have no calories is therefore in the map with 0, and still counts as logged.
 */
function nutritionActualsByDay({ reader, userId }: ClientFrame, { start, end }: DayRange) {
  const days = reader.aggregate({
    from: { nutrition_entries: { user_id: userId, entry_date: { gte: start, lte: end } } },
    sql: `SELECT substr(entry_date, 1, 10) AS day, total(calories) AS kcal
      FROM nutrition_entries GROUP BY 1`,
    row: z.object({ day: z.string(), kcal: z.number() }),
  });
  return new Map(days.map(({ day, kcal }) => [day, kcal]));
}

/** Inactive ones too: a past day is judged by the plan that was in force then. */
export const nutritionPlansOf = ({ reader, userId }: ClientFrame) =>
  reader.rows('nutrition_plans', {
    withPast: true,
    where: { is_template: { not: true }, ...ofClient(reader, userId) },
    orderBy: { updated_at: 'desc' },
  });

/** Nobody is asked for a diary before a plan was in force or a meal logged; null while neither was. */
function firstDiaryDay(client: ClientFrame): string | null {
  const { reader, userId: user_id } = client;
  const meal = reader.first('nutrition_entries', {
    where: { user_id },
    orderBy: { entry_date: 'asc' },
  });
  const planned = formsInForce(nutritionPlansOf(client)).map(({ term }) => term);
  const days = [...planned.map(({ from }) => from ?? ''), meal && dateOnly(meal.entry_date)];
  // ISO days sort in time order as text, so the first is the earliest: a plan from 2026-07-01 and
  // a meal on 2026-06-30 give 2026-06-30.
  return days.filter((day) => day !== null).sort()[0] ?? null;
}

export function loadAdherenceBundle(frame: ClientFrame, range: DayRange): AdherenceBundle {
  // A look back ends on the last known day. Like a running one it isn't graded, and shows what was due.
  const client = { ...frame, unknownDays: [] };
  const { reader, timeZone } = client;
  const { start, end } = range;
  const plans = workoutPlansOf(client, true);
  const workouts = reader.rows('workouts', {
    withPast: true,
    where: { workout_plan_id: { in: plans.map(({ id }) => id) } },
  });
  // Sessions and workout overrides are read DAYS_AROUND days beyond both ends, since a workout
  // planned inside the range may be done outside it, and the other way round. Planned days, diary
  // and supplements keep to the range itself.
  const around = { start: addDays(start, -DAYS_AROUND), end: addDays(end, DAYS_AROUND) };
  const training = {
    clientId: client.userId,
    plans,
    workouts,
    ...workoutExceptions(dayOverrides(client, 'workout', around.start, around.end)),
    timeZone,
  };
  const sessions = sessionsInRange(client, around);
  const trained = trainedDays(training, sessions);
  const plannedDays = buildPlannedDayIndex(training, start, end);
  const sessionsByDay = groupBy(sessions, ({ day }) => day);
  const kcalByDay = nutritionActualsByDay(client, range);
  // The counter is given the range's end as its today and never learns the real date. Leaving out
  // the running day is up to the window that gradeDoses receives.
  const dosesOn = supplementDayCounter({
    ...supplementSchedule(client),
    overrides: dayOverrides(client, 'supplement', start, end),
    completions: supplementCompletionsInRange(client, start, end),
    today: end,
  });
  const diaryBegin = firstDiaryDay(client);
  const diaryOff = excusedDays(dayOverrides(client, 'nutrition', start, end), 'nutrition');
  // With a first diary day of 9 August and the 10th excused, the 8th and the 10th give false, the
  // 9th and the 11th true.
  const isLoggingExpected = (day: string) =>
    diaryBegin !== null && day >= diaryBegin && !diaryOff.has(day);

  return {
    kcalByDay,
    // Comes back in day order, not in the loaded order of logged before recorded. The extra days
    // read around the range stay out unless they are asked for.
    sessionsIn: (asked) =>
      eachDay(asked.start, asked.end).flatMap((day) => sessionsByDay.get(day) ?? []),
    ratesByDay(days) {
      return days.map((day) => {
        // No today is passed, so the running day gets a rate as well. A caller that must not show
        // it has to blank it, as buildAdherenceCards does.
        const window = windowFromRange(day, day);
        const doses = dosesOn(day);
        // A diary day is all or nothing: 100 with an entry, 0 without one, and null if none was
        // expected, even when something was logged.
        return {
          training: gradeTrainingDays(training, trained, window, plannedDays).pct,
          nutrition: isLoggingExpected(day) ? 100 * Number(kcalByDay.has(day)) : null,
          supplement: percentOf(doses.taken, doses.scheduled),
        };
      });
    },
    adherenceForRange(asked, today) {
      const window = windowFromRange(asked.start, asked.end, today);
      // The window has already dropped the days that aren't graded. With entries on 11 and 12
      // August, and the 12th as today in a window of seven days, one logged day of six remains,
      // which makes 17%.
      const logged = window.days.filter((day) => kcalByDay.has(day));
      return {
        training: gradeTrainingDays(training, trained, window, plannedDays),
        nutrition: computeNutritionAdherence(
          logged.map((entry_date) => ({ entry_date })),
          window,
          isLoggingExpected,
        ),
        supplement: gradeDoses(dosesOn, window),
      };
    },
  };
}
