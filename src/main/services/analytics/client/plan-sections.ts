/** The sections about what a client has been given: workout, nutrition and supplement plans. */
import type { NutritionAnalytics, SupplementAnalytics } from '@shared/analytics/client-analytics';
import { contractTerms, currentContractTest } from '@shared/contracts/contract-life';
import { countEach } from '@shared/core/count-each';
import { jsonList, jsonRecord } from '@shared/core/json-column';
import { percentOf } from '@shared/core/numbers';
import { addDays, dateOnly, dayCount, eachDay, earlierDay, laterDay } from '@shared/days/civil-day';
import { coversDay } from '@shared/days/day-term';
import { withOneActive } from '@shared/nutrition/active-plan';
import { loggingExpectation } from '@shared/nutrition/logging-days';
import {
  boundByContracts,
  isPlanInForce,
  type NutritionPlanRow,
  planTerms,
} from '@shared/nutrition/plan-terms';
import type { TableRow } from '@shared/sdk/table-row';
import { type SupplementPlanFields, storedPlanSpan } from '@shared/supplements/dose-slots';
import { isCurrentPlan } from '@shared/training/planned-days';
import { BUNDLE_DAYS, type ClientData, type DiaryEntry } from './client-data';
import type { ConsistencySampler } from './consistency-sampler';

type NutritionPlan = TableRow<'nutrition_plans'>;

/** The published plans of the client's contracts that are in force today. */
export const currentWorkoutPlanCount = ({
  workoutPlans,
  contracts,
  today,
  timeZone,
}: Pick<ClientData, 'workoutPlans' | 'contracts' | 'today' | 'timeZone'>): number => {
  const terms = contractTerms(contracts, today);
  const isUnderWay = currentContractTest(contracts, today);
  return workoutPlans.filter(
    (plan) =>
      plan.client_contract_id &&
      isUnderWay(plan.client_contract_id) &&
      plan.published_at &&
      !plan.is_template &&
      isCurrentPlan(plan, { today, timeZone, terms }),
  ).length;
};

/** Those that are in force today, or as soon as the client's contract begins. */
export function activeNutritionPlanCount({
  nutritionPlans,
  contracts,
  today,
}: Pick<ClientData, 'nutritionPlans' | 'contracts' | 'today'>): number {
  const isUnderWay = currentContractTest(contracts, today);
  return withOneActive(nutritionPlans, today).filter(
    (plan) => isPlanInForce(plan, today) && isUnderWay(plan.client_contract_id),
  ).length;
}

function planTypeOf(plan: NutritionPlan): keyof NutritionAnalytics['planTypes'] {
  const { length } = jsonList(jsonRecord(plan.data).days);
  if (length === 0) return 'singleDay';
  return length === 7 ? 'weekly' : 'custom';
}

/** The days up to today on which some plan is in force, as spans that don't overlap. */
function coveredSpans(plans: readonly NutritionPlanRow[], today: string) {
  const spans = plans
    .flatMap(planTerms)
    .flatMap(({ from, to }) => (from ? [{ from, to: earlierDay(to ?? today, today) }] : []))
    .sort((a, b) => a.from.localeCompare(b.from));
  let firstFree = '';
  return spans.flatMap(({ from, to }) => {
    const start = laterDay(from, firstFree);
    if (start > to) return [];
    firstFree = addDays(to, 1);
    return [{ from: start, to }];
  });
}

/** Today counts once a meal was logged. */
export function computeNutritionAnalytics({
  nutritionPlans: plans,
  nutritionOverrides,
  nutritionEntries,
  contracts,
  today,
}: Pick<ClientData, 'nutritionPlans' | 'nutritionOverrides' | 'contracts' | 'today'> & {
  readonly nutritionEntries: readonly DiaryEntry[];
}): NutritionAnalytics {
  const terms = contractTerms(contracts, today);
  const isExpected = loggingExpectation([...terms.values()], nutritionOverrides);
  const spans = coveredSpans(boundByContracts(plans, terms), today);
  const logged = new Set(nutritionEntries.map((entry) => dateOnly(entry.entry_date)));
  const expected = spans
    .flatMap(({ from, to }) => eachDay(laterDay(from, addDays(today, 1 - BUNDLE_DAYS)), to))
    .filter((day) => (day < today || logged.has(day)) && isExpected(day));
  const trackedDays = expected.filter((day) => logged.has(day)).length;
  const rate = percentOf(trackedDays, expected.length);
  return {
    activePlans: activeNutritionPlanCount({ nutritionPlans: plans, contracts, today }),
    totalPlans: plans.length,
    planTypes: {
      singleDay: 0,
      weekly: 0,
      custom: 0,
      ...Object.fromEntries(countEach(plans.map(planTypeOf))),
    },
    adherence: rate === null ? {} : { rate, trackedDays, expectedDays: expected.length },
    daysWithActivePlan: spans.reduce((days, { from, to }) => days + dayCount(from, to), 0),
    planChangeFrequency: plans.length / 12,
  };
}

export function computeSupplementAnalytics(
  {
    supplementPlans,
    supplementItems,
    contracts,
    today,
    timeZone,
    now,
  }: Pick<
    ClientData,
    'supplementPlans' | 'supplementItems' | 'contracts' | 'today' | 'timeZone' | 'now'
  >,
  sampler: ConsistencySampler,
): SupplementAnalytics {
  const plans = supplementPlans.filter((plan) => !plan.deleted_at);
  const isUnderWay = currentContractTest(contracts, today);
  const isInForce = (plan: SupplementPlanFields) =>
    plan.status === 'active' &&
    coversDay(storedPlanSpan(plan, { today, timeZone, terms: new Map() }), today) &&
    isUnderWay(plan.client_contract_id);
  const activePlans = new Set<unknown>(plans.filter(isInForce).map(({ id }) => id));
  const active = supplementItems.filter(
    (item) => activePlans.has(item.plan_id) && !item.deleted_at,
  );
  const categories = countEach(active.map((item) => item.category?.trim() || 'Uncategorized'));
  const { scheduled, taken, skipped } = sampler.supplementDoses(now, BUNDLE_DAYS);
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
