import type { GoalCompletionEvent, GoalScope } from '@shared/analytics/goal-rollups';
import { useState } from 'react';
import { useGoalCompletionEvents } from '@/features/analytics/hooks/use-goal-rollups';
import { useGoalQueryFilters } from './use-goal-filters';

const PAGE_SIZE = 50;

interface Listed {
  /** The filters and the scope that the events belong to. */
  readonly list: string;
  readonly events: readonly GoalCompletionEvent[];
}

/** The completion events of a scope. Those listed stay while older ones load, or fail to. */
export function useGoalTimeline(scope: GoalScope) {
  const filters = useGoalQueryFilters();
  const [limit, setLimit] = useState(PAGE_SIZE);
  const [listed, setListed] = useState<Listed>();
  const { data, error, isFetching, refetch } = useGoalCompletionEvents(filters, scope, limit);
  const list = JSON.stringify([filters, scope]);
  const kept = !data && listed?.list === list ? listed.events : undefined;

  function loadOlder(): void {
    if (!data) return void refetch();
    setListed({ list, events: data.events });
    setLimit(limit + PAGE_SIZE);
  }

  return {
    events: data?.events ?? kept,
    error,
    hasOlder: data ? data.events.length >= limit : kept !== undefined,
    isLoadingOlder: kept !== undefined && isFetching,
    loadOlder,
  };
}
