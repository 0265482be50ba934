/** How closely a client kept to the plan over a window. */

import { percentOf } from '../core/numbers';
import { dateOnly } from '../days/civil-day';
import { workoutDayKey } from '../days/client-day';
import type { RowFields } from '../sdk/table-row';
import {
  type DoseConfirmation,
  type SupplementSchedules,
  supplementDayCounter,
  totalDoseCounts,
} from '../supplements/dose-slots';
import { countedWorkouts } from '../training/counted-workouts';
import {
  expandPlannedDays,
  type PlannedDayIndex,
  type TrainingPlans,
} from '../training/planned-days';
import { isSessionCompleted } from '../training/session-status';
import type { AdherenceWindow } from './adherence-window';

type SessionFields = RowFields<
  'workout_sessions',
  'status' | 'workout_id' | 'scheduled_date' | 'started_at' | 'completed_at' | 'deleted_at'
>;

export interface TrainingAdherence {
  readonly planned: number;
  /** Days for which a completed session counts, planned or not; may exceed `planned`. */
  readonly completed: number;
  /** Null when nothing was planned. */
  readonly pct: number | null;
}

export interface NutritionAdherence {
  readonly daysLogged: number;
  readonly windowDays: number;
  readonly pct: number;
}

export interface SupplementAdherence {
  readonly scheduled: number;
  readonly taken: number;
  /** Null when no dose was scheduled. */
  readonly pct: number | null;
  /** Also true for a plan that began today, which has nothing to grade yet. */
  readonly activeInWindow: boolean;
}

const countableAmong = (
  window: Pick<AdherenceWindow, 'countableDays'>,
  days: ReadonlySet<string | null>,
): number => window.countableDays.filter((day) => days.has(day)).length;

/** The client's completed sessions, each with the day for which it counts. */
export function completedWorkouts(plans: TrainingPlans, sessions: readonly SessionFields[]) {
  const done = sessions
    .filter((session) => !session.deleted_at && isSessionCompleted(session))
    .flatMap(({ workout_id, scheduled_date, started_at }) => {
      const day = workoutDayKey(scheduled_date, started_at, plans.timeZone);
      return day ? { workout_id, day } : [];
    });
  return countedWorkouts(plans, done);
}

export const trainedDays = (plans: TrainingPlans, sessions: readonly SessionFields[]) =>
  new Set(completedWorkouts(plans, sessions).map(({ day }) => day));

/** Training adherence for callers that grade many windows against the same days. */
export function gradeTrainingDays(
  plans: TrainingPlans,
  completedDays: ReadonlySet<string>,
  window: AdherenceWindow,
  index?: PlannedDayIndex,
): TrainingAdherence {
  const upper = window.countableDays.at(-1) ?? window.end;
  const isCovered = index !== undefined && index.start <= window.start && index.end >= upper;
  const plannedDays = isCovered ? index.days : expandPlannedDays(plans, window.start, upper);
  const planned = countableAmong(window, plannedDays);
  const completed = countableAmong(window, completedDays);
  return { planned, completed, pct: percentOf(Math.min(completed, planned), planned) };
}

export const computeTrainingAdherence = (
  input: TrainingPlans & { readonly sessions: readonly SessionFields[] },
  window: AdherenceWindow,
  index?: PlannedDayIndex,
): TrainingAdherence => gradeTrainingDays(input, trainedDays(input, input.sessions), window, index);

/** `isExpected` leaves out the days on which the client need not log anything. */
export function computeNutritionAdherence(
  entries: readonly RowFields<'nutrition_entries', 'entry_date' | 'deleted_at'>[],
  window: AdherenceWindow,
  isExpected: (day: string) => boolean = () => true,
): NutritionAdherence {
  const logged = entries
    .filter((entry) => !entry.deleted_at)
    .map((entry) => dateOnly(entry.entry_date));
  const countableDays = window.countableDays.filter(isExpected);
  const daysLogged = countableAmong({ countableDays }, new Set(logged));
  const windowDays = countableDays.length;
  return { daysLogged, windowDays, pct: percentOf(daysLogged, windowDays) ?? 0 };
}

export const computeSupplementAdherence = (
  input: Omit<SupplementSchedules, 'today'> & { readonly completions: readonly DoseConfirmation[] },
  window: AdherenceWindow,
): SupplementAdherence =>
  gradeDoses(supplementDayCounter({ ...input, today: window.today ?? window.end }), window);

/** For many windows of one client, whose schedule is then prepared once. */
export function gradeDoses(
  countsOn: ReturnType<typeof supplementDayCounter>,
  window: AdherenceWindow,
): SupplementAdherence {
  const { scheduled, taken } = totalDoseCounts(window.countableDays.map(countsOn));
  return {
    scheduled,
    taken,
    pct: percentOf(taken, scheduled),
    activeInWindow: scheduled > 0 || window.days.some((day) => countsOn(day).scheduled > 0),
  };
}
