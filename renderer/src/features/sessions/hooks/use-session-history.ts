import { type SessionListItem, toSessionListItem } from '@shared/training/session-views';
import { useMemo } from 'react';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { whereEquals, whereIn } from '@/lib/query/filters';

const dateOf = (session: SessionListItem) => session.startedAt ?? session.scheduledDate ?? '';

/** All sessions of a contract, latest first, named after their workouts. */
export function useSessionHistory(contractId: string) {
  const read = useEntityPageAdvanced(
    'workoutSessions',
    { filters: [whereEquals('client_contract_id', contractId)], orderBy: 'started_at', limit: 500 },
    { allPages: true },
  );
  const rows = read.data?.items;
  const workoutIds = [...new Set(rows?.flatMap((row) => row.workout_id ?? []))];
  const workouts = useEntityPageAdvanced(
    'workouts',
    { filters: [whereIn('id', workoutIds)], limit: 500 },
    { allPages: true, enabled: workoutIds.length > 0, placeholderData: (before) => before },
  );
  const data = useMemo(() => {
    if (workouts.isLoading) return undefined;
    const names = new Map(workouts.data?.items.map(({ id, name }) => [id, name]));
    return rows
      ?.map((row) => toSessionListItem(row, names.get(row.workout_id ?? '')))
      .sort((a, b) => dateOf(b).localeCompare(dateOf(a)));
  }, [rows, workouts.data, workouts.isLoading]);
  return { data, error: read.error, isFetching: read.isFetching, refetch: read.refetch };
}
