/*
 * Reads and writes the nutrition plans of clients. The lists start from the client's plan rows,
 * and the rules for which plan counts on a day are applied to those raw rows before or beside
 * their conversion for the views. Single plans are read by id, and the writes go through the
 * shared entity hooks, except creation, which refreshes the cached plans itself.
 */
import { plansBeside } from '@shared/nutrition/contract-plans';
import { selectNutritionPlanForDay, standingPlans } from '@shared/nutrition/nutrition-day';
import { useMemo } from 'react';
import { useDayOverrides } from '@/features/day-overrides/hooks/use-day-overrides';
import { useClientContracts } from '@/hooks/use-client-contracts';
import { useClientDay } from '@/hooks/use-client-day';
import { useClientPlanRows } from '@/hooks/use-client-plan-rows';
import { useEntityDetail, useEntityWrites } from '@/hooks/use-entity';
import type { Id } from '@/lib/query/keys/key';
import { invalidateEntityQueries } from '@/lib/query/query-invalidation';
import { useQueryClient } from '@/lib/query/view-query';
import { createNutritionPlan } from '../lib/create-plan';
import { mealsFollowedOn } from '../lib/day-targets';
import type { MealSlot } from '../lib/meal-slots';
import { toPlanDetail } from '../lib/nutrition-records';

/**
 * The raw rows are returned beside the plans for callers that need the stored columns. The plans
 * stay undefined until the rows have loaded, which tells loading from having none.
 */
export function useClientNutritionPlans(clientId: Id) {
  const { rows, ...read } = useClientPlanRows('nutritionPlans', clientId);
  const plans = useMemo(() => rows?.map(toPlanDetail), [rows]);
  return { plans, rows, ...read };
}

/** The same as they stand on the client's day: `isActive` is the one in force, `active` also a later one. */
export function useClientNutritionPlansToday(clientId: Id) {
  const { rows, ...read } = useClientPlanRows('nutritionPlans', clientId);
  const { data: contracts = [] } = useClientContracts(clientId);
  const { today } = useClientDay(clientId);
  const plans = useMemo(() => {
    if (!rows) return undefined;
    // The row itself is needed, since it is compared by identity below; a copy would match none.
    const current = selectNutritionPlanForDay(rows, today);
    const standing = standingPlans(rows, contracts, today);
    // The two flags come after the spread, so they override whatever the conversion gives under
    // these names.
    return rows.map((row) => ({
      ...toPlanDetail(row),
      isActive: row === current,
      active: standing.includes(row),
    }));
  }, [rows, contracts, today]);
  return { plans, ...read };
}

/** The plan in whose place one of the contract comes on a day. */
export function useReplacedPlan(clientId: Id, contractId: Id, day: string) {
  const { rows = [] } = useClientPlanRows('nutritionPlans', clientId);
  const { data: contracts = [] } = useClientContracts(clientId);
  // While the rows load, the choice is made from an empty list.
  return selectNutritionPlanForDay(plansBeside(rows, contractId, contracts, day), day);
}

export function useNutritionPlanDetail(planId: Id) {
  const { data, dataUpdatedAt, isLoading, error, refetch } = useEntityDetail(
    'nutritionPlans',
    planId,
  );
  // Null while loading as well as when nothing was found; the loading flag and the error tell
  // these apart.
  const plan = useMemo(() => (data ? toPlanDetail(data) : null), [data]);
  return { plan, readAt: dataUpdatedAt, isLoading, error, refetch };
}

/** The meals by which a day of the diary is grouped. */
export function useClientActivePlanMeals(clientId: Id, day: string | null): readonly MealSlot[] {
  // Past plans are included because the diary can be opened on an earlier day.
  const { rows } = useClientPlanRows('nutritionPlans', clientId, { withPast: true });
  const { overrides } = useDayOverrides({ userId: clientId });
  return useMemo(
    () => (day && rows ? mealsFollowedOn(rows, overrides, day) : []),
    [rows, overrides, day],
  );
}

export function useCreateNutritionPlan() {
  const cache = useQueryClient();
  const createPlan: typeof createNutritionPlan = async (...args) => {
    // The cache is only invalidated after the row was created. If creating fails, the error
    // reaches the caller and the cache is left alone.
    const row = await createNutritionPlan(...args);
    await invalidateEntityQueries(cache, 'nutritionPlans');
    return row;
  };
  return { createPlan };
}

export const useUpdateNutritionPlan = () => ({
  updatePlan: useEntityWrites('nutritionPlans').update,
});

export function useToggleNutritionPlanActive() {
  const { updatePlan } = useUpdateNutritionPlan();
  return {
    // Sends this one column, so the rest of the plan isn't touched.
    toggleActive: (id: string, isActive: boolean) => updatePlan(id, { is_active: isActive }),
  };
}

export const useDeleteNutritionPlan = () => ({
  deletePlan: useEntityWrites('nutritionPlans').remove,
});
