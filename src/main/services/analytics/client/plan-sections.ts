/** The sections about what a client has been given: workout, nutrition and supplement plans. */

import { adherenceDayCounts } from '@shared/analytics/adherence-window';
import type { NutritionAnalytics, SupplementAnalytics } from '@shared/analytics/client-analytics';
import { excusedDays } from '@shared/contracts/day-overrides';
import { countEach } from '@shared/core/count-each';
import { jsonList, jsonRecord } from '@shared/core/json-column';
import { percentOf } from '@shared/core/numbers';
import { addDays, dateOnly, dayCount, eachDay, earlierDay, laterDay } from '@shared/days/civil-day';
import { coversDay } from '@shared/days/day-term';
import { selectNutritionPlanForDay } from '@shared/nutrition/nutrition-day';
import { formsInForce, type NutritionPlanRow } from '@shared/nutrition/plan-terms';
import type { TableRow } from '@shared/sdk/table-row';
import { type SupplementPlanFields, storedPlanSpan } from '@shared/supplements/dose-slots';
import { isCurrentPlan } from '@shared/training/planned-days';
import { BUNDLE_DAYS, type ClientData, type DiaryEntry } from './client-data';
import type { ConsistencySampler } from './consistency-sampler';

type NutritionPlan = TableRow<'nutrition_plans'>;

/** The published plans that are in force today. */
export const currentWorkoutPlanCount = ({
  workoutPlans,
  today,
  timeZone,
}: Pick<ClientData, 'workoutPlans' | 'today' | 'timeZone'>): number =>
  workoutPlans.filter(
    (plan) => plan.published_at && !plan.is_template && isCurrentPlan(plan, { today, timeZone }),
  ).length;

/**
 * Gives 0 or 1: a single plan is selected for the day, so plans that overlap don't add up.
 */
export const activeNutritionPlanCount = ({
  nutritionPlans,
  today,
}: Pick<ClientData, 'nutritionPlans' | 'today'>): number =>
  Number(selectNutritionPlanForDay(nutritionPlans, today) !== null);

/**
 * Goes by the length of the day list in the plan's data. No list at all is a single day, seven
 * entries are a week, and any other length is custom, even a list of one.
 */
function planTypeOf(plan: NutritionPlan): keyof NutritionAnalytics['planTypes'] {
  const { length } = jsonList(jsonRecord(plan.data).days);
  if (length === 0) return 'singleDay';
  return length === 7 ? 'weekly' : 'custom';
}

/** The days up to today on which some plan is in force, as spans that don't overlap. */
function coveredSpans(plans: readonly NutritionPlanRow[], today: string) {
  // A plan without a start day can't be placed and is left out; an open or later end is cut to
  // today. The order by start is what lets the pass below get by with one marker.
  const spans = formsInForce(plans)
    .flatMap(({ term: { from, to } }) =>
      from ? [{ from, to: earlierDay(to ?? today, today) }] : [],
    )
    .sort((a, b) => a.from.localeCompare(b.from));
  // The first day that no earlier span has claimed. After 1 to 10 August it is the 11th, so a span
  // from the 3rd to the 8th vanishes and one from the 5th to the 12th shrinks to the 11th and
  // 12th.
  let firstFree = '';
  return spans.flatMap(({ from, to }) => {
    const start = laterDay(from, firstFree);
    // This also drops a plan that starts after today, as its end was cut to a day before its
    // start.
    if (start > to) return [];
    firstFree = addDays(to, 1);
    return [{ from: start, to }];
  });
}

export function computeNutritionAnalytics({
  nutritionPlans,
  nutritionOverrides,
  nutritionEntries,
  today,
}: Pick<ClientData, 'nutritionPlans' | 'nutritionOverrides' | 'today'> & {
  readonly nutritionEntries: readonly DiaryEntry[];
}): NutritionAnalytics {
  const excused = excusedDays(nutritionOverrides, 'nutrition');
  // The totals, the types and the change rate use this list; the spans and the active count are
  // taken from all rows.
  const plans = nutritionPlans.filter((plan) => !plan.deleted_at);
  const spans = coveredSpans(nutritionPlans, today);
  // A set, because several entries on one day still make one logged day.
  const logged = new Set(nutritionEntries.map((entry) => dateOnly(entry.entry_date)));
  // The window holds BUNDLE_DAYS days with today as the last. An excused day leaves the expected
  // days altogether, so it doesn't lower the rate.
  const expected = spans
    .flatMap(({ from, to }) => eachDay(laterDay(from, addDays(today, 1 - BUNDLE_DAYS)), to))
    .filter((day) => adherenceDayCounts(day, today) && !excused.has(day));
  const trackedDays = expected.filter((day) => logged.has(day)).length;
  // Null if no day was expected; adherence is then left empty, as a rate of 0 would read as a
  // failure.
  const rate = percentOf(trackedDays, expected.length);
  // The zeros in planTypes come before the spread, so a type without plans still has a count. The
  // change rate divides by months of 30 days since the first covered day, and by no less than one
  // month: two plans in 60 days make 1, two in the first week make 2.
  return {
    activePlans: activeNutritionPlanCount({ nutritionPlans, today }),
    totalPlans: plans.length,
    planTypes: {
      singleDay: 0,
      weekly: 0,
      custom: 0,
      ...Object.fromEntries(countEach(plans.map(planTypeOf))),
    },
    adherence: rate === null ? {} : { rate, trackedDays, expectedDays: expected.length },
    daysWithActivePlan: spans.reduce((days, { from, to }) => days + dayCount(from, to), 0),
    planChangeFrequency: plans.length / Math.max(1, dayCount(spans[0]?.from ?? today, today) / 30),
  };
}

/**
 * The plan and item counts come from the rows, the doses from the sampler. Nothing here checks
 * that both belong to the same client; the caller has to see to it.
 */
export function computeSupplementAnalytics(
  {
    supplementPlans,
    supplementItems,
    today,
    timeZone,
    now,
  }: Pick<ClientData, 'supplementPlans' | 'supplementItems' | 'today' | 'timeZone' | 'now'>,
  sampler: ConsistencySampler,
): SupplementAnalytics {
  const plans = supplementPlans.filter((plan) => !plan.deleted_at);
  // The status alone isn't enough: the stored span of an active plan may have ended or not have
  // begun.
  const isInForce = (plan: SupplementPlanFields) =>
    plan.status === 'active' && coversDay(storedPlanSpan(plan, { today, timeZone }), today);
  // Typed as unknown so that an item's plan_id can be looked up whatever its type, a missing one
  // included.
  const activePlans = new Set<unknown>(plans.filter(isInForce).map(({ id }) => id));
  const active = supplementItems.filter(
    (item) => activePlans.has(item.plan_id) && !item.deleted_at,
  );
  const categories = countEach(active.map((item) => item.category?.trim() || 'Uncategorized'));
  const { scheduled, taken, skipped } = sampler.supplementDoses(now, BUNDLE_DAYS);
  // Without scheduled doses there is no rate, and adherence stays empty.
  const rate = percentOf(taken, scheduled);
  return {
    activeSupplements: active.length,
    totalPlans: plans.length,
    supplementsByCategory: [...categories]
      .map(([category, count]) => ({ category, count }))
      .sort((a, b) => b.count - a.count),
    adherence: rate === null ? {} : { rate, completed: taken, total: scheduled, skipped },
  };
}
