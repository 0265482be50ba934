import type { PageFilter } from '@shared/mirror/page-query';
import { type SessionListItem, toSessionListItem } from '@shared/training/session-views';
import { useMemo } from 'react';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { whereEquals, whereIn } from '@/lib/query/filters';

const PAGE_SIZE = 500;

const dateOf = (session: SessionListItem) => session.startedAt ?? session.scheduledDate ?? '';

function useLatestSessions(contractId: string, isStarted: boolean, count: number) {
  const start: PageFilter = {
    field: 'started_at',
    type: 'text',
    op: isStarted ? 'isNotNull' : 'isNull',
  };
  return useEntityPageAdvanced(
    'workoutSessions',
    {
      filters: [whereEquals('client_contract_id', contractId), start],
      orderBy: isStarted ? 'started_at' : 'scheduled_date',
      orderDir: 'DESC',
      limit: Math.min(count, PAGE_SIZE),
    },
    { allPages: count >= PAGE_SIZE, placeholderData: (before) => before },
  );
}

/**
 * At least the latest `count` sessions of a contract, latest first, named after their workouts.
 * Started and planned ones are dated by different columns, so each kind has its own query.
 */
export function useSessionHistory(contractId: string, count: number) {
  const started = useLatestSessions(contractId, true, count);
  const planned = useLatestSessions(contractId, false, count);
  const rows = useMemo(
    () => started.data && planned.data && [...planned.data.items, ...started.data.items],
    [started.data, planned.data],
  );
  const workoutIds = [...new Set(rows?.flatMap((row) => row.workout_id ?? []))];
  const workouts = useEntityPageAdvanced(
    'workouts',
    { filters: [whereIn('id', workoutIds)], limit: PAGE_SIZE },
    { allPages: true, enabled: workoutIds.length > 0, placeholderData: (before) => before },
  );
  const data = useMemo(() => {
    if (!rows || workouts.isLoading) return undefined;
    const names = new Map(workouts.data?.items.map(({ id, name }) => [id, name]));
    // A session that has just begun is in both lists until each has been read again.
    return [...new Map(rows.map((row) => [row.id, row])).values()]
      .map((row) => toSessionListItem(row, names.get(row.workout_id ?? '')))
      .sort((a, b) => dateOf(b).localeCompare(dateOf(a)));
  }, [rows, workouts.data, workouts.isLoading]);
  return {
    data,
    error: started.error ?? planned.error,
    isFetching: started.isFetching || planned.isFetching,
    refetch: () => Promise.all([started.refetch(), planned.refetch()]),
  };
}
