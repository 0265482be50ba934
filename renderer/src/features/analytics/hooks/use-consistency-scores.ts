import pLimit from 'p-limit';
import { ipcQueryFn } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { CancelledError, type QueryClient, useQuery } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { assertSession } from './analytics-query';

const CACHING = { staleTime: 60_000, meta: { background: true } };

/** A large portfolio must not start one computation per client at once. */
const pillarQueue = pLimit(4);

async function fetchScore(
  cache: QueryClient,
  clientId: string,
  userId?: string,
  companyId?: string,
) {
  const { riverezu } = await cache
    .fetchQuery({
      queryKey: queryKeys.clients.insightsPillarSummary(clientId, userId, companyId),
      queryFn: ipcQueryFn(() => {
        assertSession(userId, companyId);
        return ipc.analytics.getClientPillars(clientId, companyId, true);
      }),
      ...CACHING,
    })
    .catch((error: unknown) => {
      // Passed on as it is, one client's cancellation would leave the list loading for good.
      throw error instanceof CancelledError ? new Error('A score was superseded') : error;
    });
  return riverezu.hasData && riverezu.score !== null ? Math.round(riverezu.score) : null;
}

/**
 * The clients' scores in their order; null for one without data. Each is cached on its own, so a
 * retry continues where the last attempt stopped, but only the whole list is observed: with an
 * observer per client, every score would render the page again.
 */
export function useConsistencyScores(clientIds: readonly string[] | undefined) {
  const { userId, companyId } = useAuthStore();
  return useQuery({
    queryKey: queryKeys.clients.portfolioPillars(userId, companyId, clientIds),
    queryFn: ({ client, signal }) =>
      pillarQueue.map(clientIds ?? [], (clientId) => {
        signal.throwIfAborted();
        return fetchScore(client, clientId, userId, companyId);
      }),
    enabled: clientIds !== undefined,
    ...CACHING,
  });
}
