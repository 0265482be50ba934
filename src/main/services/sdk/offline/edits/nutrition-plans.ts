import { addDays, dateOnly } from '@shared/days/civil-day';
import { dayKeyInZone, type Zone } from '@shared/days/client-day';
import { isPastRow } from '@shared/days/past-rows';
import { selectNutritionPlanForDay } from '@shared/nutrition/nutrition-day';
import { onlyTargets } from '@shared/nutrition/plan-data';
import { isPreparedAhead, isUpcoming, planCoversDay, planTerm } from '@shared/nutrition/plan-terms';
import type { RowFields, TableRow } from '@shared/sdk/table-row';
import type { MirrorReader } from '../../../persistence/reader/mirror-reader';
import { clientOfPlan, ofClient } from '../../../persistence/reader/of-client';
import { rulesOf } from './edit-rules';

type Plan = TableRow<'nutrition_plans'>;

const REPLACING = ['is_active', 'start_date', 'end_date', 'deleted_at'];

/** Every workstation may be off over the holidays. What has waited longer is somebody's old draft. */
export const WAITS_DAYS = 31;

type Owned = RowFields<'nutrition_plans', 'company_id' | 'user_id' | 'client_contract_id'>;

function plansBeside(reader: MirrorReader, plan: Partial<Owned>): Plan[] {
  const { company_id = null, user_id = null, client_contract_id = null } = plan;
  const client = clientOfPlan(reader, { user_id, client_contract_id });
  if (!client) return [];
  return reader.rows('nutrition_plans', {
    withPast: true,
    where: { company_id, is_template: { not: true }, ...ofClient(reader, client) },
  });
}

type Waiting = Owned &
  RowFields<'nutrition_plans', 'id' | 'start_date' | 'is_active' | 'archived_at' | 'updated_at'>;

/**
 * Whether a plan was prepared for a day to come, or for one that has come without anybody switching it
 * on. By then it may have ended, or a newer plan may be in its place.
 */
export function isWaiting(
  reader: MirrorReader,
  plan: Waiting,
  { today, zone }: { readonly today: string; readonly zone: Zone },
): boolean {
  if (!isPreparedAhead(plan, zone)) return false;
  if (isUpcoming(plan, today)) return true;
  const isOld = (dateOnly(plan.start_date) ?? '') < addDays(today, -WAITS_DAYS);
  return !isOld && selectNutritionPlanForDay(plansBeside(reader, plan), today)?.id === plan.id;
}

function whenOn(before: Plan | null, change: Partial<Plan>, today: string): Partial<Plan> {
  const plan = { ...before, ...change };
  const is_active = (dateOnly(plan.start_date) ?? today) <= today;
  const isSwitchedOn = is_active && !before?.is_active;
  const hasEnded = before && !change.end_date && (dateOnly(plan.end_date) ?? today) < today;
  return {
    ...(is_active !== plan.is_active && { is_active }),
    ...(plan.archived_at && { archived_at: null }),
    ...(isSwitchedOn && !plan.start_date && { start_date: today }),
    ...(isSwitchedOn && hasEnded && { end_date: null }),
  };
}

export const nutritionPlans = rulesOf<'nutrition_plans'>({
  /** A plan that is assigned for a day to come is switched on then: see `startDuePlans`. */
  completed({ before, change }, { calendarOf, now, reader }) {
    const plan = { ...before, ...change };
    if (plan.is_template) return change;
    const calendar = calendarOf(plan);
    const wasOn =
      before && (before.is_active || (plan.start_date && isWaiting(reader, before, calendar)));
    if (change.is_active ?? wasOn) return { ...change, ...whenOn(before, change, calendar.today) };
    return plan.archived_at ? change : { archived_at: now, ...change };
  },
  /** A copy is there for the days on which the plan was in force, and for their targets. */
  kept: (plan) => ({
    ...plan,
    end_date: planTerm(plan)?.to ?? plan.end_date,
    data: onlyTargets(plan.data),
  }),
  /**
   * A client has one active plan: whichever was switched on last. One that is called off on its first
   * day gives way to the plan that it has replaced.
   */
  others(id, { before, change }, { reader, calendarOf, now }) {
    const plan = { ...before, ...change };
    const mayReplace = REPLACING.some((column) => column in change);
    if (!mayReplace || plan.is_template) return [];
    const plans = plansBeside(reader, plan);
    const { today, zone } = calendarOf(plan);
    const isOn = plan.is_active && !plan.deleted_at;
    if (!isOn && selectNutritionPlanForDay(plans, today)?.id !== id) return [];

    const rest = plans.filter((other) => other.id !== id && (other.is_active || !isPastRow(other)));
    const yesterday = addDays(today, -1);
    const isCalledOff =
      !isOn &&
      (change.archived_at ?? now) === now &&
      selectNutritionPlanForDay(plans, yesterday)?.id !== id;
    const last = isCalledOff && selectNutritionPlanForDay(rest, yesterday);
    const isReplaced = last && dayKeyInZone(last.archived_at, zone) === today;
    const next = isReplaced && planCoversDay(last, today) ? last.id : null;
    return rest
      .filter((other) => !isPastRow(other) && Boolean(other.is_active) !== (other.id === next))
      .map((other) => ({
        id: other.id,
        is_active: other.id === next,
        archived_at: other.id === next ? null : now,
      }));
  },
});
