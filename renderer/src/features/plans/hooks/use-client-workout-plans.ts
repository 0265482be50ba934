import type { TableRow } from '@shared/sdk/table-row';
import { isAssignedPlan } from '@shared/training/planned-days';
import { useMemo } from 'react';
import { useClientPlanRows } from '@/hooks/use-client-plan-rows';
import type { Id } from '@/lib/query/keys/key';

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
  /** By the client. */
  isSeen: isAssignedPlan(row, row.user_id ?? ''),
  createdAt: row.created_at ?? null,
  closedAt: row.archived_at ?? null,
  active: row.is_active !== false,
  archived: Boolean(row.archived_at),
});

export type WorkoutPlanView = ReturnType<typeof toWorkoutPlanView>;

export function useClientWorkoutPlans(clientId: Id) {
  const { rows, ...read } = useClientPlanRows('workoutPlans', clientId);
  const plans = useMemo(() => rows?.map(toWorkoutPlanView), [rows]);
  return { plans, ...read };
}
