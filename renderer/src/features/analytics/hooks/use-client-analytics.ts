/*
 * Reads one client's figures, highlights, survey metrics, goal progress and workout compliance,
 * and recomputes or clears what is cached for the client. The figures and highlights are bound to
 * the account that asked, by its identity in the key and by a guard around the call. The two
 * mutations write no result into the cache themselves but refresh the reads under the client's
 * key.
 */
import { useActorScope } from '@/hooks/use-actor-scope';
import { useCompanyId } from '@/hooks/use-company-id';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { ipcQueryFn, useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQuery } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { guardedBy, whenKnown } from './analytics-query';

const keys = queryKeys.analytics;

/** All figures of one client. A result that was requested by another account is dropped. */
export function useClientAnalytics(
  clientId: Id,
  options: { readonly skipCache?: boolean; readonly companyId?: string } = {},
) {
  const identity = useActorScope();
  const { userId, companyId: sessionCompanyId } = useAuthStore();
  // An explicit company wins over that of the session. If neither is there, the empty string keeps
  // the query idle.
  const companyId = options.companyId ?? sessionCompanyId ?? '';
  // The key holds the options and both companies, so reads with different settings get separate
  // entries. `liveRead` is the opposite of `skipCache` and is thus true by default.
  return useIpcQuery(
    keys.clientScoped(clientId ?? '', userId, companyId, sessionCompanyId, options, identity),
    () =>
      guardedBy(identity, () =>
        ipc.analytics.computeClientAnalytics(clientId ?? '', {
          ...options,
          liveRead: !options.skipCache,
          companyId,
        }),
      ),
    whenKnown(clientId, userId, companyId),
  );
}

/**
 * Kept apart from the hook so that the same key and guard can serve a fetch outside a component.
 */
export const clientHighlightsQuery = (clientId: string, identity: string, companyId: string) => ({
  queryKey: keys.highlights(clientId, identity),
  queryFn: ipcQueryFn(() =>
    guardedBy(identity, () => ipc.analytics.getClientHighlights(clientId, companyId)),
  ),
  // The cockpit comes first: `prepareWorkspace` asks after it.
  meta: { isCostly: true },
  ...whenKnown(clientId, companyId),
});

/** Refreshed with every change of the client, so it carries only what the header and the status show. */
export function useClientHighlights(clientId: string) {
  const identity = useActorScope();
  const companyId = useCompanyId() ?? '';
  return useQuery(clientHighlightsQuery(clientId, identity, companyId));
}

export const useRefreshClientAnalytics = () =>
  useIpcMutation(
    async (target: { readonly clientId: string; readonly companyId?: string }) => {
      // Reads the company when the mutation runs, not when the component rendered, so a change of
      // session in between counts.
      const companyId = target.companyId ?? useAuthStore.getState().companyId;
      // Ends the mutation before any request if there is no company, or an empty one.
      if (!companyId) throw new Error('Company is required');
      return ipc.analytics.computeClientAnalytics(target.clientId, { skipCache: true, companyId });
    },
    {
      onSuccess: (_result, { clientId }, _prepared, { client }) =>
        refreshReads(client, [keys.client(clientId)]),
    },
  );

export const useClearClientAnalyticsCache = () =>
  useIpcMutation((clientId: string) => ipc.analytics.clearClientCache(clientId), {
    onSuccess: (_result, clientId, _prepared, { client }) =>
      refreshReads(client, [keys.client(clientId)]),
  });

/**
 * The empty strings only satisfy the types of key and call: the query stays idle until both ids
 * are there.
 */
export const useSurveyMetrics = (clientId: Id, companyId: Id) =>
  useIpcQuery(
    keys.surveyMetrics(clientId ?? '', companyId ?? ''),
    () => ipc.analytics.computeSurveyMetrics(clientId ?? '', companyId ?? ''),
    whenKnown(clientId, companyId),
  );

export const useGoalProgressBridge = (clientId: Id, companyId: Id) =>
  useIpcQuery(
    keys.goalProgressBridge(clientId ?? '', companyId ?? ''),
    () => ipc.analytics.computeGoalProgressBridge(clientId ?? '', companyId ?? ''),
    whenKnown(clientId, companyId),
  );

/**
 * Waits for the contract alone; the dates are taken as they come. Its key is among those of the
 * workouts, so a refresh of the client's analytics key is not aimed at it.
 */
export const useWorkoutComplianceStats = (contractId: Id, startDate: string, endDate: string) =>
  useIpcQuery(
    queryKeys.workouts.compliance(contractId ?? '', startDate, endDate),
    () => ipc.workouts.getComplianceStats(contractId ?? '', startDate, endDate),
    whenKnown(contractId),
  );
