import type { ClientDay } from '../days/client-day';
import { overlap } from '../days/day-term';
import type { RowFields } from '../sdk/table-row';
import { type SupplementPlanFields, storedPlanSpan } from './dose-slots';
import { parseSupplementRule } from './rule';

type PlannedSupplement = RowFields<'supplement_plan_items', 'plan_id' | 'name' | 'rrule_string'>;

const WEEK = [1, 2, 3, 4, 5, 6, 7];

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
      const { freq, byDay = [], until: to = null } = parseSupplementRule(rrule_string) ?? {};
      const weekdays = freq === 'WEEKLY' && byDay[0] ? byDay.map(({ weekday }) => weekday) : WEEK;
      const days = overlap(span, { from: today, to });
      return { planId: plan.id, name: name ?? '', weekdays, days };
    });
  });
  const doubled = planned.filter(({ planId, name, weekdays, days }) =>
    planned.some(
      (each) =>
        each.planId !== planId &&
        each.name.toLowerCase() === name.toLowerCase() &&
        each.weekdays.some((day) => weekdays.includes(day)) &&
        overlap(each.days, days),
    ),
  );
  return [...new Map(doubled.map((each) => [each.planId + each.name, each])).values()];
}
