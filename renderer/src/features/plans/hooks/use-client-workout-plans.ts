import type { TableRow } from '@shared/sdk/table-row';
import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';
import { whereEquals } from '@/lib/query/filters';

export const toWorkoutPlanView = (row: TableRow<'workout_plans'>) => ({
  id: row.id,
  name: row.name ?? '',
  description: row.description ?? null,
  templateId: row.template_id ?? null,
  contractId: row.client_contract_id ?? null,
  phaseId: row.phase_id ?? null,
  startDate: row.start_date ?? null,
  endDate: row.end_date ?? null,
  notes: row.notes ?? null,
  publishedAt: row.published_at ?? null,
  versionNo: row.version_no ?? null,
  createdBy: row.created_by ?? null,
  createdAt: row.created_at ?? null,
  isActive: row.is_active !== false,
  archivedAt: row.archived_at ?? null,
});

export type WorkoutPlanView = ReturnType<typeof toWorkoutPlanView>;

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
