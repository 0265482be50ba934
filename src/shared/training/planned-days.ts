/** When a client's workout plans are in force, and the days on which they schedule training. */

import { type ContractTerms, isContractOver, withinContract } from '../contracts/contract-life';
import { groupBy } from '../core/group-by';
import { dateOnly, laterDay } from '../days/civil-day';
import { dayKeyInZone, type Zone } from '../days/client-day';
import { coversDay, type DayTerm, overlap } from '../days/day-term';
import { dayAfterPast, isCurrentFormOf, isPastRow } from '../days/past-rows';
import { ruleDaysBetween } from '../rrule/rule-days';
import type { RowFields } from '../sdk/table-row';
import { parseSpecificDates } from '../supplements/schedule';

type PlanOrigin = RowFields<'workout_plans', 'start_date' | 'published_at' | 'created_at'>;
type PlanSpan = PlanOrigin &
  RowFields<
    'workout_plans',
    'end_date' | 'archived_at' | 'deleted_at' | 'is_active' | 'client_contract_id'
  >;

export type WorkoutPlanFields = PlanSpan & { readonly id: string };
export type PlannedWorkoutFields = Partial<
  RowFields<
    'workouts',
    'id' | 'workout_plan_id' | 'rrule' | 'specific_dates' | 'created_at' | 'deleted_at'
  >
>;

export interface TrainingPlans<Plan = WorkoutPlanFields, Workout = PlannedWorkoutFields> {
  readonly plans: readonly Plan[];
  readonly workouts: readonly Workout[];
  /** The client's. */
  readonly timeZone: Zone;
  /** Of the client's contracts. A plan binds no longer than the one that it names. */
  readonly terms?: ContractTerms | undefined;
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
  plan: RowFields<'workout_plans', 'is_template' | 'published_at' | 'created_by' | 'deleted_at'>,
  clientId: string,
): boolean =>
  !plan.deleted_at &&
  !plan.is_template &&
  (Boolean(plan.published_at) || plan.created_by === clientId);

/**
 * What has been planned for a client. A plan that is hidden from the client now, maybe only while it
 * is revised, plans nothing new and keeps what it had planned.
 */
export function trainingOfClient<
  Plan extends Parameters<typeof isAssignedPlan>[0] & { readonly id: string },
  Workout extends PlannedWorkoutFields,
>(clientId: string, plans: readonly Plan[], workouts: readonly Workout[]) {
  const shown = new Set<unknown>(
    plans.filter((plan) => isAssignedPlan(plan, clientId)).map(({ id }) => id),
  );
  return {
    plans,
    workouts: workouts.filter((row) => shown.has(row.workout_plan_id) || isPastRow(row)),
  };
}

/**
 * The day from which a plan's rules count, on the client's calendar. It must not depend on the window
 * that is looked at.
 */
export const planAnchorDay = (plan: PlanOrigin, timeZone: Zone): string | null =>
  dateOnly(plan.start_date) ??
  dayKeyInZone(plan.published_at, timeZone) ??
  dayKeyInZone(plan.created_at, timeZone);

/** The days on which a plan is in force; null when there are none. */
export function workoutPlanTerm(
  plan: PlanSpan,
  timeZone: Zone,
  terms: ContractTerms = new Map(),
): DayTerm | null {
  if (plan.deleted_at || (!plan.archived_at && plan.is_active === false)) return null;
  const agreed = { from: planAnchorDay(plan, timeZone), to: dateOnly(plan.end_date) };
  const untilArchived = overlap(agreed, {
    from: null,
    to: dayKeyInZone(plan.archived_at, timeZone),
  });
  return withinContract(untilArchived, plan.client_contract_id, terms);
}

/** Whether a plan is in force on a day. A plan without an end runs through `today`. */
export const planGovernsDay = (
  plan: PlanSpan,
  day: string,
  today: string,
  timeZone: Zone,
  terms?: ContractTerms,
): boolean =>
  (day <= today || Boolean(plan.end_date ?? plan.archived_at)) &&
  coversDay(workoutPlanTerm(plan, timeZone, terms), day);

/** Unlike `planGovernsDay` also true of a plan that waits for its contract to begin. */
export const isCurrentPlan = (
  plan: PlanSpan,
  { today, timeZone, terms }: { today: string; timeZone: Zone; terms: ContractTerms },
): boolean =>
  !plan.archived_at &&
  planGovernsDay(plan, today, today, timeZone) &&
  !isContractOver(terms, plan.client_contract_id, today);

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

/**
 * The first day of a workout, where that isn't the plan's own: one that was added to a running plan,
 * or got another rule, asks for nothing before that.
 */
export function laterStart(
  workout: PlannedWorkoutFields,
  plan: PlanOrigin,
  workouts: readonly PlannedWorkoutFields[],
  timeZone: Zone,
): string | null {
  const addedOn = workout.rrule ? dayKeyInZone(workout.created_at, timeZone) : null;
  const isLater = addedOn && addedOn > (dayKeyInZone(plan.created_at, timeZone) ?? addedOn);
  return dayAfterPast(workout, workouts) ?? (isLater ? addedOn : null);
}

/** Every workout of a range with its day, skipped or not. A past day names the workout as it is now. */
export function plannedWorkouts<
  Plan extends WorkoutPlanFields,
  Workout extends PlannedWorkoutFields,
>({ plans, workouts, timeZone, terms }: TrainingPlans<Plan, Workout>, from: string, to: string) {
  const workoutsByPlan = groupBy(
    workouts.filter((workout) => !workout.deleted_at),
    (workout) => workout.workout_plan_id,
  );
  return plans.flatMap((plan) => {
    const term = overlap(workoutPlanTerm(plan, timeZone, terms), { from, to });
    if (!term) return [];
    const [first, last] = [term.from ?? from, term.to ?? to];
    const anchor = planAnchorDay(plan, timeZone) ?? from;
    const own = workoutsByPlan.get(plan.id) ?? [];
    return own.flatMap((row) => {
      const { id = '', rrule, specific_dates } = row;
      const start = laterDay(first, laterStart(row, plan, own, timeZone) ?? first);
      const days = scheduledDays(rrule, specific_dates, anchor, start, last);
      const workout = own.find((other) => isCurrentFormOf(other.id, id)) ?? row;
      return days.map((day) => ({ plan, workout, day }));
    });
  });
}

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
