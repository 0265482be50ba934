import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';
import { useEntityDelete, useEntityUpdate } from '@/hooks/use-entity';
import { whereEquals } from '@/lib/query/filters';
import { toWorkoutPlanView } from '../lib/plan-rows';

/** All plans of a contract, the newest first. */
export function useClientWorkoutPlans(contractId: string | null | undefined) {
  const { data, isLoading, isFetching, error, refetch } = useCompletePlanRows(
    'workoutPlans',
    {
      filters: [whereEquals('client_contract_id', contractId)],
      orderBy: 'created_at',
      orderDir: 'DESC',
    },
    Boolean(contractId),
  );
  return {
    plans: data?.items.map(toWorkoutPlanView) ?? [],
    hasData: data !== undefined,
    isLoading,
    isFetching,
    error,
    refetch,
  };
}

/** Silent: a plan's row shows a failure where it happened. */
export const useUpdateWorkoutPlan = () =>
  useEntityUpdate('workoutPlans', { meta: { silent: true } });

export const useDeleteWorkoutPlan = () =>
  useEntityDelete('workoutPlans', { meta: { silent: true } });
