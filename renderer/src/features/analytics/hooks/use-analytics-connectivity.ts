import { useRefetchOnReconnect } from '@/hooks/use-refetch-on-reconnect';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useQuery } from '@/lib/query/view-query';

const REACHABLE_FRESH_MS = 30_000;

/** Whether the analytics server responds. Listing the presets is its cheapest request. */
export function useAnalyticsConnectivity() {
  const query = useQuery({
    queryKey: queryKeys.analytics.connectivity(),
    queryFn: async () => {
      const response = await ipc.analytics.listPresets();
      // A refusal is a response too; the screens show it themselves.
      return response.success || response.status !== undefined;
    },
    // The connection may have come back while no guard was mounted to notice it.
    staleTime: ({ state }) => (state.data ? REACHABLE_FRESH_MS : 0),
    meta: { background: true },
  });
  useRefetchOnReconnect(query.refetch);
  return query;
}
