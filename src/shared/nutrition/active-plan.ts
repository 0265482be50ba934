/**
 * A client has one active plan. Devices that didn't know of each other may each have switched one
 * on all the same: then the one that owns the day is it, and the others count as off.
 */
import { dateOnly, laterDay } from '../days/civil-day';
import { selectNutritionPlanForDay } from './nutrition-day';
import { isPlanInForce, isSwitchedOn, type NutritionPlanRow, offFromDay } from './plan-terms';

/** Whether another of the client's plans has taken this one's place, though nobody closed it. */
export function isReplaced(
  plan: NutritionPlanRow,
  plans: readonly NutritionPlanRow[],
  today: string,
): boolean {
  const day = laterDay(today, dateOnly(plan.start_date) ?? today);
  if (!isSwitchedOn(plan, day) || !isPlanInForce(plan, day)) return false;
  return selectNutritionPlanForDay(plans, day)?.id !== plan.id;
}

/** The plans as everybody is to see them today. */
export const withOneActive = <Plan extends NutritionPlanRow>(
  plans: readonly Plan[],
  today: string,
): Plan[] =>
  plans.map((plan) => (isReplaced(plan, plans, today) ? { ...plan, ...offFromDay(today) } : plan));
