import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { refreshReads } from '@/lib/query/refresh-reads';
import { guardedBy, whenKnown } from './analytics-query';

const keys = queryKeys.analytics;

export type PortfolioScope = 'trainer' | 'manager-team';

export function usePortfolioMetrics(
  trainerId: Id,
  companyId: Id,
  options: { readonly skipCache?: boolean; readonly portfolioScope?: PortfolioScope } = {},
) {
  const identity = useActorScope();
  const ids = [trainerId ?? '', companyId ?? ''] as const;
  return useIpcQuery(
    keys.portfolioScoped(...ids, options, identity),
    () =>
      guardedBy(identity, () =>
        ipc.analytics.computePortfolioMetrics(...ids, { ...options, liveRead: true }),
      ),
    whenKnown(...ids),
  );
}

export function usePortfolioExercises(trainerId: Id, companyId: Id) {
  const identity = useActorScope();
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

const dashboardKeys = ({ trainerId, companyId }: PortfolioTarget) => [
  keys.portfolio(trainerId, companyId),
  keys.goalRollups(),
  keys.goalCategories(),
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
      onSuccess: (_result, target, _prepared, { client }) =>
        refreshReads(client, dashboardKeys(target)),
      // A change that overtakes the computation must not make the click do nothing.
      onError: (error, target, _prepared, { client }) =>
        error instanceof AnalyticsReadSupersededError && error.retryable
          ? refreshReads(client, dashboardKeys(target))
          : undefined,
    },
  );

export const useClearAllAnalyticsCache = () =>
  useIpcMutation(() => ipc.analytics.clearCache(), { invalidate: [keys.all()] });
