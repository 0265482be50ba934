import { useGoalCategories } from '@/features/analytics/hooks/use-goal-rollups';
import { useContractRenewals } from '@/features/contracts/hooks/use-contracts';
import { useTasks } from '@/features/tasks/hooks/use-tasks';
import { useAuthStore } from '@/stores/auth-store';
import { boundsOf, useGoalFiltersStore } from './use-goal-filters';
import { ROLLUP_HOOKS } from './use-rollup-rows';

/**
 * Starts the queries of the goal, renewal and task cards while the portfolio is still being
 * computed. The cards mount only after it, and would add their round trip to the wait.
 * A page must always pass the same `dimension`.
 */
export function useSectionQueries(dimension: 'manager' | 'trainer'): void {
  const useRows = ROLLUP_HOOKS[dimension];
  useRows();
  useGoalCategories();
  useTasks({ assigneeId: useAuthStore((state) => state.userId) });
  useContractRenewals(boundsOf(useGoalFiltersStore((state) => state.range)));
}
