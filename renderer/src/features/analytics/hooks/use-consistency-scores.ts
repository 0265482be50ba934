/*
 * Reads the consistency scores of a list of clients, cached for a minute per user, company and
 * list. An undefined list keeps the query idle.
 */
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useAuthStore } from '@/stores/auth-store';
import { assertSession } from './analytics-query';

/** The clients' scores in their order; null for one without data. */
export function useConsistencyScores(clientIds: readonly string[] | undefined) {
  const { userId, companyId } = useAuthStore();
  return useIpcQuery(
    queryKeys.clients.consistencyScores(userId, companyId, clientIds),
    async () => {
      // The session may have changed since this render; throwing here stops the request.
      assertSession(userId, companyId);
      return ipc.analytics.getConsistencyScores(clientIds ?? [], companyId ?? '');
    },
    { enabled: clientIds !== undefined, staleTime: 60_000, meta: { background: true } },
  );
}
