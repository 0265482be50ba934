import { useGoalCategories } from '@/features/analytics/hooks/use-goal-rollups';
import { useContractRenewals } from '@/features/contracts/hooks/use-contracts';
import { boundsOf, useGoalFiltersStore } from './use-goal-filters';
import { ROLLUP_HOOKS } from './use-rollup-rows';

/**
 * Starts the server requests of the goal and renewal sections while the portfolio is still being
 * computed. The sections mount only after it, and would add their round trip to the wait.
 * A page must always pass the same `dimension`.
 */
export function useSectionQueries(dimension: 'manager' | 'trainer'): void {
  const useRows = ROLLUP_HOOKS[dimension];
  useRows();
  useGoalCategories();
  useContractRenewals(boundsOf(useGoalFiltersStore((state) => state.range)));
}
