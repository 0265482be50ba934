import { compareText } from '@shared/core/compare-text';
import { finiteOrNull, sum } from '@shared/core/numbers';
import { addDays, dateOnly, laterDay } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import { formOnDay, isPastRow, isSameRow, lastKeptDay } from '@shared/days/past-rows';
import { nutritionBandSide } from '@shared/nutrition/nutrition-band';
import { selectNutritionPlanForDay } from '@shared/nutrition/nutrition-day';
import { onlyTargets, resolveDailyTargets } from '@shared/nutrition/plan-data';
import { planCoversDay } from '@shared/nutrition/plan-terms';
import { asksOtherwise } from '@shared/sdk/past-copies';
import type { TableRow } from '@shared/sdk/table-row';
import { ofClient } from '../../../persistence/reader/of-client';
import { type Moment, rulesOf } from './edit-rules';

const TABLE = 'nutrition_plans';
type Plan = TableRow<typeof TABLE>;

const SWITCHING = ['is_active', 'schedule_start', 'start_date', 'deleted_at'];

/** All plans of the client whose plan it is, with their past: those that changed last come first. */
export function plansBeside({ reader, clientOf }: Moment, plan: Partial<Plan>): Plan[] {
  const { company_id = null } = plan;
  const client = clientOf(plan);
  if (!client) return [];
  return reader.rows(TABLE, {
    withPast: true,
    where: { company_id, is_template: { not: true }, ...ofClient(reader, client) },
    orderBy: { updated_at: 'desc' },
  });
}

/** The last day before a plan was switched on. Whatever was on then has left a copy of that. */
function eveOf({ calendarOf }: Moment, plan: Partial<Plan>, plans: readonly Plan[]): string {
  const { today, zone } = calendarOf(plan);
  const made = dayKeyInZone(plan.created_at, zone) ?? today;
  return plans
    .filter((past) => isSameRow(past.id, plan.id) && !past.is_active)
    .flatMap((past) => lastKeptDay(past.id) ?? [])
    .reduce(laterDay, addDays(made, -1));
}

/**
 * The client's plans that are on today, of whichever contract: the one that was switched on last comes first.
 * It needn't be the one with the latest start, which phones follow, since an older plan may have been chosen
 * again. No edit changes this order, so workstations that find several at the same moment don't switch off
 * each other's.
 */
export function activePlans(moment: Moment, plan: Plan): Plan[] {
  const { today } = moment.calendarOf(plan);
  const plans = plansBeside(moment, plan);
  const onSince = (each: Plan) =>
    laterDay(each.start_date ?? '', addDays(eveOf(moment, each, plans), 1));
  return plans
    .filter((each) => each.is_active && !each.deleted_at && planCoversDay(each, today))
    .sort((a, b) => compareText(onSince(b), onSince(a)) || compareText(b.created_at, a.created_at));
}

/** A copy is there for the days on which the plan was in force, and for their targets. */
const kept = (plan: Plan): Plan => ({
  ...plan,
  schedule_start: null,
  data: onlyTargets(plan.data),
});

export const nutritionPlans = rulesOf<typeof TABLE>({
  /** A plan that is assigned for a day to come is switched on then: see `switchNutritionPlans`. */
  completed({ before, change }, { calendarOf }) {
    const plan = { ...before, ...change };
    if (plan.is_template || !SWITCHING.some((column) => column in change)) return change;
    const { today } = calendarOf(plan);
    const start = dateOnly(plan.start_date) ?? today;
    const wasOn = before?.is_active || before?.schedule_start;
    const isOn = Boolean(change.schedule_start || (change.is_active ?? wasOn));
    const is_active = isOn && start <= today;
    const isSwitchedOn = change.is_active && is_active;
    const hasEnded = before && !change.end_date && (dateOnly(plan.end_date) ?? today) < today;
    return {
      ...change,
      ...(is_active !== Boolean(plan.is_active) && { is_active }),
      schedule_start: isOn && !is_active ? start : null,
      ...(isSwitchedOn && !wasOn && !plan.start_date && { start_date: today }),
      ...(isSwitchedOn && hasEnded && { end_date: null }),
    };
  },
  /** Planned in the evening, the next week doesn't judge a day that was eaten as planned. */
  isDoneToday(plan, { reader, calendarOf }, next) {
    if (!plan.is_active || !next.is_active) return false;
    const { today } = calendarOf(plan);
    const target = resolveDailyTargets(plan.data, today, dateOnly(plan.start_date))?.calories;
    const entries = reader.rows('nutrition_entries', {
      where: { user_id: plan.user_id, entry_date: { gte: today, lt: addDays(today, 1) } },
    });
    const eaten = sum(entries.map(({ calories }) => finiteOrNull(calories) ?? 0));
    return nutritionBandSide(eaten, target) === 'within';
  },
  kept,
  /**
   * A client has one active plan, whichever was switched on last, and none once that is off. One that is
   * deleted or put off gives way to the plan that it has replaced.
   */
  others(id, { before, change }, moment) {
    const plan = { ...before, ...change };
    if (plan.is_template || !SWITCHING.some((column) => column in change)) return [];
    const { today } = moment.calendarOf(plan);
    const plans = plansBeside(moment, plan);
    const isOn = plan.is_active && !plan.deleted_at;
    const wasOn = before?.is_active && selectNutritionPlanForDay(plans, today)?.id === id;
    if (!isOn && !wasOn) return [];

    const eve = eveOf(moment, plan, plans);
    const wasReplaced = (other: Plan) => {
      const before = formOnDay(plans, other.id, eve);
      if (other.is_active || !before || !planCoversDay(other, today)) return false;
      if (before.is_active) return true;
      // A past that differs in nothing was kept because the plan was on for a part of the next day.
      const [then, now] = [{ ...kept(before) }, { ...kept(other) }];
      return lastKeptDay(before.id) === eve && !asksOtherwise(TABLE, then, now);
    };
    const others = plans.filter((other) => other.id !== id && !isPastRow(other));
    const isCalledOff = plan.deleted_at || plan.schedule_start;
    const replaced = isCalledOff ? others.filter(wasReplaced) : [];
    const followed = (group: readonly Plan[]) => {
      const forms = plans.filter((form) => group.some((each) => isSameRow(each.id, form.id)));
      return selectNutritionPlanForDay(forms, eve);
    };
    // An earlier contract may have left a plan on that phones didn't follow any more.
    const next = replaced.find((each) => each === followed(replaced) || !followed([each]));
    return others
      .filter((each) => each === next || each.is_active || (each.schedule_start ?? '9') <= today)
      .map((each) => ({ id: each.id, is_active: each === next, schedule_start: null }));
  },
});
