/*
 * Reads all goals of one client through the query cache, filtered by user id and sorted by
 * creation time, descending. An empty client id keeps the query from running.
 */
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { useQuery } from '@/lib/query/view-query';

/** A client's goals, the newest first. */
export const useClientGoals = (clientId: string) =>
  useQuery({
    queryKey: queryKeys.clients.goals(clientId),
    queryFn: () =>
      fetchAllEntityRows('clientGoals', {
        filters: [whereEquals('user_id', clientId)],
        orderBy: 'created_at',
        orderDir: 'DESC',
      }),
    enabled: Boolean(clientId),
  });
