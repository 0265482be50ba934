import { withOneActive } from '@shared/nutrition/active-plan';
import type { TableRow } from '@shared/sdk/table-row';
import { useMemo } from 'react';
import { useDayOverrides } from '@/features/day-overrides/hooks/use-day-overrides';
import { useCopySourceContract, useWorkspaceContract } from '@/hooks/use-client-contracts';
import { useClientDay } from '@/hooks/use-client-day';
import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';
import { useEntityDelete, useEntityDetail, useEntityUpdate } from '@/hooks/use-entity';
import type { EntityUpdates } from '@/lib/ipc';
import { whereEquals } from '@/lib/query/filters';
import type { Id } from '@/lib/query/keys/key';
import { combineReads } from '@/lib/query/read-state';
import { refreshReads } from '@/lib/query/refresh-reads';
import { entityInvalidationKeys } from '@/lib/query/table-reads';
import { useQueryClient } from '@/lib/query/view-query';
import { createNutritionPlan } from '../lib/create-plan';
import { mealsFollowedOn } from '../lib/day-targets';
import type { MealSlot } from '../lib/meal-slots';
import { toPlanDetail } from '../lib/nutrition-records';

/** The writes reject, and their callers show why. */
const SILENT = { meta: { silent: true } };

/** All plans of a contract, the newest first. */
export function useClientNutritionPlans(clientContractId: Id) {
  const { data, isLoading, error, refetch } = useCompletePlanRows(
    'nutritionPlans',
    {
      filters: [whereEquals('client_contract_id', clientContractId)],
      orderBy: 'created_at',
      orderDir: 'DESC',
    },
    Boolean(clientContractId),
  );
  const rows = data?.items;
  const plans = useMemo(() => rows?.map(toPlanDetail) ?? [], [rows]);
  return { plans, rows, hasData: data !== undefined, isLoading, error, refetch };
}

/** The same as they stand on the client's day, when one at most is active. */
export function useClientNutritionPlansToday(clientId: Id, clientContractId: Id) {
  const { rows, ...read } = useClientNutritionPlans(clientContractId);
  const { today } = useClientDay(clientId);
  const plans = useMemo(() => withOneActive(rows ?? [], today).map(toPlanDetail), [rows, today]);
  return { ...read, plans };
}

export function useClientNutritionPlansForCopy(clientId: Id) {
  const { contract, contracts } = useCopySourceContract(clientId);
  const list = useClientNutritionPlansToday(clientId, contract?.id);
  return { plans: list.plans, ...combineReads(contracts, list) };
}

export function useNutritionPlanDetail(planId: Id) {
  const { data, dataUpdatedAt, isLoading, error, refetch } = useEntityDetail(
    'nutritionPlans',
    planId,
  );
  const plan = useMemo(() => (data ? toPlanDetail(data) : null), [data]);
  return { plan, readAt: dataUpdatedAt, isLoading, error, refetch };
}

/** Found through the contract, since a coached client's plan often has no user id. */
export function useClientActivePlanMeals(clientId: Id, day: string | null): readonly MealSlot[] {
  const { rows } = useClientNutritionPlans(useWorkspaceContract(clientId).contract?.id);
  const { overrides } = useDayOverrides({ userId: clientId });
  return useMemo(
    () => (rows && day ? mealsFollowedOn(rows, overrides, day) : []),
    [rows, overrides, day],
  );
}

export function useCreateNutritionPlan() {
  const cache = useQueryClient();
  const createPlan: typeof createNutritionPlan = async (...args) => {
    const row = await createNutritionPlan(...args);
    await refreshReads(cache, entityInvalidationKeys('nutritionPlans'));
    return row;
  };
  return { createPlan };
}

type Updates = EntityUpdates<TableRow<'nutrition_plans'>>;

export function useUpdateNutritionPlan() {
  const { mutateAsync } = useEntityUpdate('nutritionPlans', SILENT);
  return {
    updatePlan: (id: string, updates: Updates, lost?: Updates) =>
      mutateAsync({ id, updates, lost }),
  };
}

export function useToggleNutritionPlanActive() {
  const { updatePlan } = useUpdateNutritionPlan();
  return {
    toggleActive: (id: string, isActive: boolean) => updatePlan(id, { is_active: isActive }),
  };
}

export const useDeleteNutritionPlan = () => ({
  deletePlan: useEntityDelete('nutritionPlans', SILENT).mutateAsync,
});
