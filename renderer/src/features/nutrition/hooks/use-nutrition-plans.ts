import { contractHistory, contractTerms } from '@shared/contracts/contract-life';
import { withOneActive } from '@shared/nutrition/active-plan';
import { boundByContracts } from '@shared/nutrition/plan-terms';
import type { TableRow } from '@shared/sdk/table-row';
import { useMemo } from 'react';
import { useDayOverrides } from '@/features/day-overrides/hooks/use-day-overrides';
import {
  useClientContracts,
  useCopySourceContract,
  useWorkspaceContract,
} from '@/hooks/use-client-contracts';
import { useClientDay } from '@/hooks/use-client-day';
import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';
import {
  useEntityDelete,
  useEntityDetail,
  useEntityPageAdvanced,
  useEntityUpdate,
} from '@/hooks/use-entity';
import type { EntityUpdates } from '@/lib/ipc';
import { whereEquals, whereIn, whereMissing } from '@/lib/query/filters';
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

/**
 * The plans that may own any day of a client: those of the contract and of the ones that it continues,
 * so that a renewal changes no past day, and those that name no contract.
 */
export function useNutritionPlansOfAllDays(clientId: Id, contractId: Id) {
  const { today } = useClientDay(clientId);
  const contracts = useClientContracts(clientId);
  const history = contracts.data && contractId ? contractHistory(contracts.data, contractId) : [];
  const contracted = useEntityPageAdvanced(
    'nutritionPlans',
    { filters: [whereIn('client_contract_id', history)] },
    { enabled: history.length > 0, allPages: true },
  );
  const uncontracted = useEntityPageAdvanced(
    'nutritionPlans',
    { filters: [whereEquals('user_id', clientId), whereMissing('client_contract_id')] },
    { enabled: Boolean(clientId), allPages: true },
  );
  const plans = useMemo(
    () =>
      boundByContracts(
        [...(contracted.data?.items ?? []), ...(uncontracted.data?.items ?? [])],
        contractTerms(contracts.data ?? [], today),
      ),
    [contracted.data, uncontracted.data, contracts.data, today],
  );
  return { plans, ...combineReads(contracts, contracted, uncontracted) };
}

/** The meals by which a day of the diary is grouped. */
export function useClientActivePlanMeals(clientId: Id, day: string | null): readonly MealSlot[] {
  const { contract } = useWorkspaceContract(clientId);
  const { plans } = useNutritionPlansOfAllDays(clientId, contract?.id);
  const { overrides } = useDayOverrides({ userId: clientId });
  return useMemo(
    () => (day ? mealsFollowedOn(plans, overrides, day) : []),
    [plans, overrides, day],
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
