/*
 * Finds supplements that a client would get from two plans at once. Each plan's items are joined
 * with the days it still has from today on, a due test and a product key that evens out spellings.
 * Items of different plans with the same key are then compared day by day.
 */
import { addDays, eachDay, earlierDay } from '../days/civil-day';
import type { ClientDay } from '../days/client-day';
import { overlap } from '../days/day-term';
import type { RowFields } from '../sdk/table-row';
import { type SupplementPlanFields, storedPlanSpan } from './dose-slots';
import { supplementItemDueTest } from './schedule';
import { SUPPLEMENT_NAME_SUGGESTIONS, SUPPLEMENT_SEARCH_ALIASES } from './supplement-catalogue';

type PlannedSupplement = RowFields<
  'supplement_plan_items',
  'plan_id' | 'name' | 'rrule_string' | 'specific_dates'
>;

/** "Omega 3" is "Omega-3", "Glutamin" is "L-Glutamin", and "Vitamin B" the complex. */
const lettersOf = (name: string): string =>
  name.toLowerCase().replace(/\bl-|[ck]omplex|[^\p{L}\p{N}]/gu, '');

/**
 * The full name comes first in each entry, since `productOf` returns that term as the key.
 */
const KNOWN_PRODUCTS = SUPPLEMENT_NAME_SUGGESTIONS.map((name) =>
  [name, ...name.split(' / '), ...(SUPPLEMENT_SEARCH_ALIASES[name] ?? [])].map(lettersOf),
);

/** One trainer types "Kreatin" or "Glycin" where another picks "Creatine monohydrate" or "Glycine". */
function productOf(name: string): string {
  const own = lettersOf(name);
  // An exact term anywhere in the catalogue goes before a prefix: "glycin" only begins "glycine".
  // Without the check of `own`, an empty name would be a prefix of the first product.
  const known =
    KNOWN_PRODUCTS.find((terms) => terms.includes(own)) ??
    KNOWN_PRODUCTS.find(([product]) => own && product?.startsWith(own));
  return known?.[0] ?? own;
}

/** What plans ask for on the same day within two months of running side by side, once for each of them. */
export function doubledSupplements(
  plans: readonly SupplementPlanFields[],
  items: readonly PlannedSupplement[],
  { today, timeZone }: ClientDay,
): { readonly planId: string; readonly name: string }[] {
  const planned = plans.flatMap((plan) => {
    // A plan without an end would otherwise stop today, and later overlaps would be missed.
    const span = storedPlanSpan(plan, { today: '9999-12-31', timeZone });
    const days = overlap(span, { from: today, to: null });
    const own = days ? items.filter(({ plan_id }) => plan_id === plan.id) : [];
    return own.map(({ name, rrule_string: rruleString, specific_dates: specificDates }) => {
      // Counted from the plan's own first day, not from today, or an every-other-day rhythm could
      // shift.
      const isDue = supplementItemDueTest({ rruleString, specificDates }, span?.anchor);
      return { planId: plan.id, name: name ?? '', product: productOf(name ?? ''), days, isDue };
    });
  });
  const doubled = planned.filter(({ planId, product, days, isDue }) =>
    planned.some((each) => {
      if (each.planId === planId || each.product !== product) return false;
      const { from, to } = overlap(each.days, days) ?? {};
      // The window opens on the first common day, which may lie far ahead: from 1 March it reaches
      // to 1 May at the latest.
      const both = from && to ? eachDay(from, earlierDay(to, addDays(from, 61))) : [];
      return both.some((day) => isDue(day) && each.isDue(day));
    }),
  );
  // Both plans stay in the result, each with its own spelling; a name repeated within one plan is
  // listed once.
  return [...new Map(doubled.map((each) => [each.planId + each.name, each])).values()];
}
