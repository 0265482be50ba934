/**
 * A contract has one active plan. Devices that didn't know of each other may each have switched one
 * on all the same: then the one that owns the day is it, and the others count as off.
 */
import { dateOnly, laterDay } from '../days/civil-day';
import { selectNutritionPlanForDay } from './nutrition-day';
import { isPlanInForce, isSwitchedOn, type NutritionPlanRow, offFromDay } from './plan-terms';

interface ContractPlan extends NutritionPlanRow {
  readonly client_contract_id?: string | null | undefined;
}

/** Whether another plan of its contract has taken this one's place, though nobody closed it. */
export function isReplaced(
  plan: ContractPlan,
  plans: readonly ContractPlan[],
  today: string,
): boolean {
  const day = laterDay(today, dateOnly(plan.start_date) ?? today);
  if (!isSwitchedOn(plan, day) || !isPlanInForce(plan, day)) return false;
  const ofContract = plans.filter((other) => other.client_contract_id === plan.client_contract_id);
  return selectNutritionPlanForDay(ofContract, day)?.id !== plan.id;
}

/** The plans as everybody is to see them today. */
export const withOneActive = <Plan extends ContractPlan>(
  plans: readonly Plan[],
  today: string,
): Plan[] =>
  plans.map((plan) => (isReplaced(plan, plans, today) ? { ...plan, ...offFromDay(today) } : plan));
