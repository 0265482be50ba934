import type { ClientDay } from '../days/client-day';
import { overlap } from '../days/day-term';
import type { RowFields } from '../sdk/table-row';
import { type SupplementPlanFields, storedPlanSpan } from './dose-slots';
import { parseSupplementRule } from './rule';

type PlannedSupplement = RowFields<'supplement_plan_items', 'plan_id' | 'name' | 'rrule_string'> & {
  /** About to be added: its plan may ask for the same already, and 3 g beside 5 g make 8 g. */
  readonly isNew?: boolean;
};

/** What plans ask for while another runs that asks for it as well, once for each of them. */
export function doubledSupplements(
  plans: readonly SupplementPlanFields[],
  items: readonly PlannedSupplement[],
  { today, timeZone }: ClientDay,
): { readonly planId: string; readonly name: string; readonly isNew: boolean }[] {
  const planned = plans.flatMap((plan) => {
    const span = storedPlanSpan(plan, { today: '9999-12-31', timeZone });
    const own = items.filter(({ plan_id }) => plan_id === plan.id);
    return own.map(({ name, rrule_string, isNew = false }) => {
      const to = parseSupplementRule(rrule_string)?.until ?? null;
      return { planId: plan.id, name: name ?? '', isNew, days: overlap(span, { from: today, to }) };
    });
  });
  const doubled = planned.filter(({ planId, name, isNew, days }) =>
    planned.some(
      (each) =>
        (each.planId !== planId || each.isNew !== isNew) &&
        each.name.toLowerCase() === name.toLowerCase() &&
        overlap(each.days, days),
    ),
  );
  return [...new Map(doubled.map((each) => [each.planId + each.name + each.isNew, each])).values()];
}
