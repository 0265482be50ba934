import type { ClientDay } from '../days/client-day';
import { overlap } from '../days/day-term';
import type { RowFields } from '../sdk/table-row';
import { type SupplementPlanFields, storedPlanSpan } from './dose-slots';

type PlannedSupplement = RowFields<'supplement_plan_items', 'plan_id' | 'name'>;

/** The names of what a client will take twice, since a plan runs beside another that asks for it as well. */
export function doubledSupplements(
  plan: SupplementPlanFields,
  plans: readonly SupplementPlanFields[],
  items: readonly PlannedSupplement[],
  { today, timeZone }: ClientDay,
): string[] {
  const ahead = { from: today, to: null };
  const daysOf = (each: SupplementPlanFields) =>
    overlap(storedPlanSpan(each, { today: '9999-12-31', timeZone }), ahead);
  const days = daysOf(plan);
  const isBeside = (each: SupplementPlanFields) =>
    each.id !== plan.id && overlap(days, daysOf(each)) !== null;
  const beside = new Set<unknown>(plans.filter(isBeside).map(({ id }) => id));
  const isTaken = ({ name }: PlannedSupplement) =>
    items.some((item) => beside.has(item.plan_id) && item.name === name);
  return items
    .filter((item) => item.plan_id === plan.id && isTaken(item))
    .map(({ name }) => name ?? '');
}
