/** The days on which a client's workout plans schedule training. */

import { groupBy } from '../core/group-by';
import { dateOnly, earlierDay } from '../days/civil-day';
import { ruleDaysBetween } from '../rrule/rule-days';
import type { RowFields } from '../sdk/table-row';
import { parseSpecificDates } from '../supplements/schedule';

type PlanSpan = RowFields<
  'workout_plans',
  'start_date' | 'end_date' | 'archived_at' | 'deleted_at' | 'is_active'
>;
type PlanOrigin = RowFields<'workout_plans', 'start_date' | 'published_at' | 'created_at'>;

export type WorkoutPlanFields = PlanSpan & PlanOrigin & { readonly id: string };

export interface TrainingPlans {
  readonly plans: readonly WorkoutPlanFields[];
  readonly workouts: readonly RowFields<
    'workouts',
    'workout_plan_id' | 'rrule' | 'specific_dates' | 'deleted_at'
  >[];
  /** Day keys or timestamps. */
  readonly skipDates?: Iterable<string>;
}

/** The planned days of a range, expanded once for the many windows inside it. */
export interface PlannedDayIndex {
  readonly start: string;
  readonly end: string;
  readonly days: ReadonlySet<string>;
}

/** Whether a plan has reached the client. A trainer's draft schedules nothing yet. */
export const isAssignedPlan = (
  plan: RowFields<'workout_plans', 'is_template' | 'published_at' | 'created_by' | 'deleted_at'>,
  clientId: string,
): boolean =>
  !plan.deleted_at &&
  !plan.is_template &&
  (Boolean(plan.published_at) || plan.created_by === clientId);

/** The day from which a plan's rules count. It must not depend on the window that is looked at. */
export const planAnchorDay = (plan: PlanOrigin): string | null =>
  dateOnly(plan.start_date) ?? dateOnly(plan.published_at) ?? dateOnly(plan.created_at);

/** Whether a plan is in force on a day. A plan without an end runs through `today`. */
export function planGovernsDay(plan: PlanSpan, day: string, today: string): boolean {
  if (plan.deleted_at || (!plan.archived_at && plan.is_active === false)) return false;
  const last = dateOnly(plan.end_date) ?? dateOnly(plan.archived_at) ?? today;
  return day >= (dateOnly(plan.start_date) ?? '') && day <= last;
}

/** The days of a range on which a rule fires or a one-off date falls. Neither means no day. */
export const scheduledDays = (
  rule: string | null | undefined,
  dates: unknown,
  anchor: string,
  from: string,
  to: string,
): string[] =>
  [...new Set([...ruleDaysBetween(rule, anchor, from, to), ...parseSpecificDates(dates)])].filter(
    (day) => from <= day && day <= to,
  );

/** A day counts once, however many workouts fall on it. */
export function expandPlannedDays(
  { plans, workouts, skipDates = [] }: TrainingPlans,
  from: string,
  to: string,
  accept: (day: string) => boolean = () => true,
): Set<string> {
  const skipped = new Set(Array.from(skipDates, dateOnly));
  const workoutsByPlan = groupBy(
    workouts.filter((workout) => !workout.deleted_at),
    (workout) => workout.workout_plan_id,
  );
  const days = plans.flatMap((plan) => {
    const anchor = planAnchorDay(plan) ?? from;
    const last = earlierDay(to, dateOnly(plan.end_date) ?? to);
    return (workoutsByPlan.get(plan.id) ?? [])
      .flatMap(({ rrule, specific_dates }) =>
        scheduledDays(rrule, specific_dates, anchor, from, last),
      )
      .filter((day) => planGovernsDay(plan, day, to));
  });
  return new Set(days.filter((day) => !skipped.has(day) && accept(day)));
}

export const buildPlannedDayIndex = (
  plans: TrainingPlans,
  start: string,
  end: string,
): PlannedDayIndex => ({ start, end, days: expandPlannedDays(plans, start, end) });
