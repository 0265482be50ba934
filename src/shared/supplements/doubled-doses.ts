import type { ClientDay } from '../days/client-day';
import { overlap } from '../days/day-term';
import type { RowFields } from '../sdk/table-row';
import { type SupplementPlanFields, storedPlanSpan } from './dose-slots';

type PlannedSupplement = RowFields<'supplement_plan_items', 'plan_id' | 'name'>;

/** What plans ask for while another runs that asks for it as well, once for each of them. */
export function doubledSupplements(
  plans: readonly SupplementPlanFields[],
  items: readonly PlannedSupplement[],
  { today, timeZone }: ClientDay,
): { readonly planId: string; readonly name: string }[] {
  const planned = plans.flatMap((plan) => {
    const span = storedPlanSpan(plan, { today: '9999-12-31', timeZone });
    const days = overlap(span, { from: today, to: null });
    const own = items.filter(({ plan_id }) => plan_id === plan.id).map(({ name }) => name);
    return [...new Set(own)].map((name) => ({ planId: plan.id, name: name ?? '', days }));
  });
  return planned.filter(({ planId, name, days }) =>
    planned.some(
      (each) => each.planId !== planId && each.name === name && overlap(each.days, days),
    ),
  );
}
