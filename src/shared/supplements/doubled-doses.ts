import type { ClientDay } from '../days/client-day';
import { overlap } from '../days/day-term';
import type { RowFields } from '../sdk/table-row';
import { type SupplementPlanFields, storedPlanSpan } from './dose-slots';
import { parseSupplementRule } from './rule';

type PlannedSupplement = RowFields<'supplement_plan_items', 'plan_id' | 'name' | 'rrule_string'>;

/** What plans ask for while another runs that asks for it as well, once for each of them. */
export function doubledSupplements(
  plans: readonly SupplementPlanFields[],
  items: readonly PlannedSupplement[],
  { today, timeZone }: ClientDay,
): { readonly planId: string; readonly name: string }[] {
  const planned = plans.flatMap((plan) => {
    const span = storedPlanSpan(plan, { today: '9999-12-31', timeZone });
    const own = items.filter(({ plan_id }) => plan_id === plan.id);
    return own.map(({ name, rrule_string }) => {
      const to = parseSupplementRule(rrule_string)?.until ?? null;
      return { planId: plan.id, name: name ?? '', days: overlap(span, { from: today, to }) };
    });
  });
  const doubled = planned.filter(({ planId, name, days }) =>
    planned.some(
      (each) =>
        each.planId !== planId &&
        each.name.toLowerCase() === name.toLowerCase() &&
        overlap(each.days, days),
    ),
  );
  return [...new Map(doubled.map((each) => [each.planId + each.name, each])).values()];
}
