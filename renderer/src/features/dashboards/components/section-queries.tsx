import { useGoalCategories } from '@/features/analytics/hooks/use-goal-rollups';
import { useContractRenewals } from '@/features/contracts/hooks/use-contracts';
import { useTasks } from '@/features/tasks/hooks/use-tasks';
import { StartsQueries } from '@/lib/query/starts-queries';
import { useAuthStore } from '@/stores/auth-store';
import { boundsOf, useGoalFiltersStore } from '../hooks/use-goal-filters';
import { ROLLUP_HOOKS } from '../hooks/use-rollup-rows';

interface SectionQueriesProps {
  dimension: 'manager' | 'trainer';
}

/**
 * Starts the queries of the goal, renewal and task cards while the portfolio is still being
 * computed. The cards mount only after it, and would add their round trip to the wait.
 *
 * Render it before the page: queries start in that order, and the server then responds while the
 * main process is busy with the portfolio. `dimension` must never change.
 */
export const SectionQueries = (props: SectionQueriesProps) => (
  <StartsQueries>
    <Queries {...props} />
  </StartsQueries>
);

function Queries({ dimension }: SectionQueriesProps): null {
  const useRows = ROLLUP_HOOKS[dimension];
  useRows();
  useGoalCategories();
  useTasks({ assigneeId: useAuthStore((state) => state.userId) });
  useContractRenewals(boundsOf(useGoalFiltersStore((state) => state.range)));
  return null;
}
