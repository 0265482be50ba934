/** When a client's workout plans are in force, and the days on which they schedule training. */

import { groupBy } from '../core/group-by';
import { dateOnly } from '../days/civil-day';
import { addedLater, dayKeyInZone, type Zone } from '../days/client-day';
import { coversDay, type DayTerm, overlap } from '../days/day-term';
import { formsOf, isSameRow } from '../days/past-rows';
import { ruleDaysBetween } from '../rrule/rule-days';
import type { RowFields, TableRow } from '../sdk/table-row';
import { parseSpecificDates } from '../supplements/schedule';

export type PlanOrigin = RowFields<'workout_plans', 'start_date' | 'published_at' | 'created_at'> &
  RowFields<'supplement_plans', 'assigned_at'>;
type PlanSpan = PlanOrigin &
  RowFields<
    'workout_plans',
    'end_date' | 'archived_at' | 'deleted_at' | 'is_active' | 'is_template' | 'created_by'
  >;

export type WorkoutPlanFields = PlanSpan & { readonly id: string };
export type PlannedWorkoutFields = Partial<TableRow<'workouts'>>;

export interface TrainingPlans<Plan = WorkoutPlanFields, Workout = PlannedWorkoutFields> {
  readonly plans: readonly Plan[];
  readonly workouts: readonly Workout[];
  /** Whose plans they are: what a trainer drafts for them schedules nothing yet. */
  readonly clientId?: string;
  /** The client's. */
  readonly timeZone: Zone;
  /** Day keys or timestamps. */
  readonly skipDates?: Iterable<string>;
  /** The workouts that are due on single days instead of the planned ones. */
  readonly replacements?: ReadonlyMap<string, string>;
}

/** The planned days of a range, expanded once for the many windows inside it. */
export interface PlannedDayIndex {
  readonly start: string;
  readonly end: string;
  readonly days: ReadonlySet<string>;
}

/** Whether a plan has reached the client. A trainer's draft schedules nothing yet. */
export const isAssignedPlan = (
  plan: RowFields<'workout_plans', 'is_template' | 'published_at' | 'created_by'>,
  clientId: string,
): boolean => !plan.is_template && (Boolean(plan.published_at) || plan.created_by === clientId);

/**
 * The day from which a plan's rules count, on the client's calendar. It must depend neither on the window
 * that is looked at nor on when a plan is published again, or "every week" would change its weekday.
 */
export const planAnchorDay = (plan: PlanOrigin, timeZone: Zone): string | null =>
  dateOnly(plan.start_date) ??
  dayKeyInZone(plan.assigned_at ?? plan.created_at ?? plan.published_at, timeZone);

/** The days on which a plan is in force; null when there are none. */
export function workoutPlanTerm(plan: PlanSpan, timeZone: Zone): DayTerm | null {
  if (!plan.archived_at && plan.is_active === false) return null;
  const to = dateOnly(plan.end_date) ?? dayKeyInZone(plan.archived_at, timeZone);
  const published = dayKeyInZone(plan.published_at ?? plan.created_at, timeZone);
  return { from: dateOnly(plan.start_date) ?? published, to };
}

/** Whether a plan is in force on a day. A plan without an end runs through `today`. */
export const planGovernsDay = (
  plan: PlanSpan,
  day: string,
  today: string,
  timeZone: Zone,
): boolean =>
  (day <= today || Boolean(plan.end_date ?? plan.archived_at)) &&
  coversDay(workoutPlanTerm(plan, timeZone), day);

export const isCurrentPlan = (
  plan: PlanSpan,
  { today, timeZone }: { today: string; timeZone: Zone },
): boolean => !plan.deleted_at && !plan.archived_at && planGovernsDay(plan, today, today, timeZone);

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

/** The days on which each plan was in force for the client: none for a deleted or hidden one. */
export const plansInForce = <Plan extends WorkoutPlanFields>({
  plans,
  clientId,
  timeZone,
}: TrainingPlans<Plan, unknown>) =>
  formsOf(plans).flatMap(({ form, held, current: plan }) => {
    const term = overlap(workoutPlanTerm(form, timeZone), held);
    if (!plan || !term || (clientId && !isAssignedPlan(form, clientId))) return [];
    return { plan, form, term };
  });

/**
 * Every workout of a range with its day, skipped or not. A past day is judged by what its plan and its
 * workouts were then, and names them as they are now. A plan that is hidden plans nothing. What replaces
 * the workouts of a day is due once, also on a day without any.
 */
export function plannedWorkouts<
  Plan extends WorkoutPlanFields,
  Workout extends PlannedWorkoutFields,
>(training: TrainingPlans<Plan, Workout>, from: string, to: string) {
  const { timeZone, replacements = [] } = training;
  const workouts = formsOf(training.workouts);
  const workoutsByPlan = groupBy(workouts, ({ form }) => form.workout_plan_id);
  const planned = plansInForce(training).flatMap(({ plan, form, term: inForce }) => {
    const term = overlap(inForce, { from, to });
    if (!term) return [];
    const anchor = planAnchorDay(form, timeZone) ?? from;
    return (workoutsByPlan.get(plan.id) ?? []).flatMap(({ form: row, ...its }) => {
      const { rrule, specific_dates, scheduled_time } = row;
      // A rule that was added to a running plan asks for nothing before that.
      const added = rrule ? addedLater(row.created_at, form.created_at, timeZone) : null;
      const due = overlap(term, overlap(its.held, { from: added, to: null }));
      const workout = { ...(its.current ?? row), scheduled_time };
      const days = due
        ? scheduledDays(rrule, specific_dates, anchor, due.from ?? from, due.to ?? to)
        : [];
      return days.map((day) => ({ plan, workout, day }));
    });
  });
  const replaced = [...replacements].flatMap(([day, id]) => {
    const known = workouts.find(({ form, held }) => isSameRow(form.id, id) && coversDay(held, day));
    const workout = known?.current ?? known?.form;
    const plan = training.plans.find((each) => each.id === workout?.workout_plan_id);
    if (!workout || !plan || day < from || to < day) return [];
    return { plan, workout, day, insteadOf: planned.filter((each) => each.day === day) };
  });
  const isReplaced = (day: string) => replaced.some((each) => each.day === day);
  return [
    ...planned.flatMap((each) => (isReplaced(each.day) ? [] : { ...each, insteadOf: [] })),
    ...replaced,
  ];
}

interface Due {
  readonly workout: PlannedWorkoutFields;
  readonly insteadOf: readonly Pick<Due, 'workout'>[];
}

/** Whether a workout that was done is the one that was due, or one that this replaces. */
export const isDueWorkout = ({ workout, insteadOf }: Due, id: string | null | undefined): boolean =>
  Boolean(id) &&
  [workout, ...insteadOf.map((each) => each.workout)].some((due) => isSameRow(due.id, id ?? ''));

/** A day counts once, however many workouts fall on it. */
export function expandPlannedDays(
  { skipDates = [], ...planned }: TrainingPlans,
  from: string,
  to: string,
  accept: (day: string) => boolean = () => true,
): Set<string> {
  const skipped = new Set(Array.from(skipDates, dateOnly));
  const days = plannedWorkouts(planned, from, to).map(({ day }) => day);
  return new Set(days.filter((day) => !skipped.has(day) && accept(day)));
}

export const buildPlannedDayIndex = (
  plans: TrainingPlans,
  start: string,
  end: string,
): PlannedDayIndex => ({ start, end, days: expandPlannedDays(plans, start, end) });
