/*
 * Holds the queries and mutations for a trainer's portfolio: metrics, exercises, actions and time.
 * The metrics query starts the live computation and, if its cache entry is empty, asks alongside
 * for the last known portfolio to fill the wait. Metrics and exercises are keyed and guarded by
 * the actor scope, so a change of actor leads to a different entry. The refresh mutation does not
 * write its result into the cache itself but has the dashboard reads refreshed.
 */
import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import type { ShownClients } from '@shared/analytics/fewer-clients';
import { currentActorScope, useActorScope } from '@/hooks/use-actor-scope';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { type QueryKey, queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { refreshReads } from '@/lib/query/refresh-reads';
import { type QueryClient, useQueryClient } from '@/lib/query/view-query';
import { guardedBy, whenKnown } from './analytics-query';

const keys = queryKeys.analytics;

export type PortfolioScope = 'trainer' | 'manager-team';

/** Shows the portfolio as it was last known until the current one has been computed. */
async function showKnown(
  cache: QueryClient,
  queryKey: QueryKey,
  identity: string,
  ...args: Parameters<typeof ipc.analytics.getKnownPortfolio>
): Promise<void> {
  const known = await ipc.analytics.getKnownPortfolio(...args);
  // Checked after the await, because meanwhile the actor may have changed or the query may have
  // ended. Without this, an old portfolio could appear under a query that no longer waits for it.
  const isWanted = currentActorScope() === identity && cache.isFetching({ queryKey, exact: true });
  // Data already in the cache wins, so a slow answer with the known portfolio cannot overwrite a
  // newer one.
  if (!known.success || !known.data || !isWanted || cache.getQueryData(queryKey)) return;
  // As old as it is, so that nothing takes it for a result of this query.
  cache.setQueryData(queryKey, known.data, { updatedAt: Date.parse(known.data.lastUpdated) });
}

export function usePortfolioMetrics(
  trainerId: Id,
  companyId: Id,
  options: {
    readonly skipCache?: boolean;
    readonly portfolioScope?: PortfolioScope;
    readonly clients?: ShownClients;
  } = {},
  { enabled = true } = {},
) {
  // Read at render and carried into the key, the guard and `showKnown`, so that all three compare
  // against the same actor.
  const identity = useActorScope();
  // Until it is wanted it has nobody's key: what another page has fetched may be days old.
  const ids = enabled ? ([trainerId ?? '', companyId ?? ''] as const) : (['', ''] as const);
  // The known portfolio is looked up without `skipCache`; the key and the computation below still
  // get the full options.
  const { skipCache: _, ...scope } = options;
  const cache = useQueryClient();
  const queryKey = keys.portfolioScoped(...ids, options, identity);
  return useIpcQuery(
    queryKey,
    () =>
      guardedBy(identity, () => {
        // Not awaited, so the lookup does not delay the computation that starts on the next line.
        if (!cache.getQueryData(queryKey)) void showKnown(cache, queryKey, identity, ...ids, scope);
        return ipc.analytics.computePortfolioMetrics(...ids, { ...options, liveRead: true });
      }),
    whenKnown(...ids),
  );
}

export function usePortfolioExercises(trainerId: Id, companyId: Id) {
  const identity = useActorScope();
  // Missing ids become empty strings to give the key a fixed shape; `whenKnown` receives the same
  // pair.
  const ids = [trainerId ?? '', companyId ?? ''] as const;
  return useIpcQuery(
    keys.portfolioExercises(...ids, identity),
    () => guardedBy(identity, () => ipc.analytics.getPortfolioExercises(...ids)),
    whenKnown(...ids),
  );
}

export function useTrainerActions(trainerId: Id, companyId: Id) {
  const ids = [trainerId ?? '', companyId ?? ''] as const;
  return useIpcQuery(
    keys.trainerActions(...ids),
    () => ipc.analytics.computeTrainerActions(...ids),
    whenKnown(...ids),
  );
}

export function useTrainerTime(trainerId: Id, companyId: Id) {
  const ids = [trainerId ?? '', companyId ?? ''] as const;
  return useIpcQuery(
    keys.trainerTime(...ids),
    () => ipc.analytics.computeTrainerTime(...ids),
    whenKnown(...ids),
  );
}

interface PortfolioTarget {
  readonly trainerId: string;
  readonly companyId: string;
  readonly portfolioScope?: PortfolioScope;
}

/**
 * The reads that go stale together after a refresh. Success and a retryable overtaking both use
 * this list, so a read added to the dashboard belongs here.
 */
const dashboardKeys = ({ trainerId, companyId }: PortfolioTarget) => [
  keys.portfolio(trainerId, companyId),
  keys.goalRollups(),
];

/** Reuses the clients that have not changed. Dashboards show the goal rollups beside it. */
export const useRefreshPortfolioMetrics = () =>
  useIpcMutation(
    ({ trainerId, companyId, portfolioScope }: PortfolioTarget) =>
      ipc.analytics.computePortfolioMetrics(trainerId, companyId, {
        liveRead: true,
        skipCache: false,
        ...(portfolioScope && { portfolioScope }),
      }),
    {
      // The computed result is ignored on purpose of the key: the mutation's options differ from
      // those of the mounted queries, which therefore read again.
      onSuccess: (_result, target, _prepared, { client }) =>
        refreshReads(client, dashboardKeys(target)),
      // A change that overtakes the computation must not make the click do nothing.
      onError: (error, target, _prepared, { client }) =>
        error instanceof AnalyticsReadSupersededError && error.retryable
          ? refreshReads(client, dashboardKeys(target))
          : undefined,
    },
  );

/**
 * Invalidates everything under the analytics key, not just the portfolio, since the cleared cache
 * is not limited to one trainer.
 */
export const useClearAllAnalyticsCache = () =>
  useIpcMutation(() => ipc.analytics.clearCache(), { invalidate: [keys.all()] });
