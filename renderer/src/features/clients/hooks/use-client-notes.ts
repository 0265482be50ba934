/*
 * Defines the read of a client's notes once, newest first, as query options. The hook and other
 * users of the options thereby share one cache key and one way of fetching.
 */
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { queryOptions, useQuery } from '@/lib/query/view-query';

export const clientNotesQuery = (clientId: string) =>
  queryOptions({
    queryKey: queryKeys.clients.notes(clientId),
    queryFn: () =>
      fetchAllEntityRows('clientNotes', {
        filters: [whereEquals('user_id', clientId)],
        orderBy: 'created_at',
        orderDir: 'DESC',
      }),
  });

export const useClientNotes = (clientId: string) => useQuery(clientNotesQuery(clientId));
