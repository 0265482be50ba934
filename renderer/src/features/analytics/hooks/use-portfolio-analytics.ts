/*
 * Reads the portfolio rollups and the engagement overview for the signed-in user and company. The
 * rollup hooks share `useRollup`, which builds the time window, the request and the cache key from
 * the same options, then checks that the answer is of the kind asked for. Personal records take a
 * further step, in which they are split with the help of resolved person names. Queries depend on
 * the session through `whenKnown`, and `assertSession` runs again at the moment of fetching.
 */
import type {
  PortfolioRollupKind,
  PortfolioRollupResult,
} from '@shared/analytics/portfolio-rollup';
import { DAY_MS } from '@shared/days/civil-day';
import { useMemo } from 'react';
import { useClients } from '@/hooks/use-clients';
import { ipcQueryFn, useIpcQuery } from '@/hooks/use-ipc-query';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useQuery } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { splitRecords } from '../lib/portfolio-rollups';
import { assertSession, whenKnown } from './analytics-query';

/** An `AnalyticsScope` fits here. Without `rangeDays` or `since` the window has no start. */
export interface RollupOptions {
  readonly clientContractId?: string | null;
  readonly clientUserId?: string | null;
  readonly rangeDays?: number;
  /** A day. */
  readonly since?: string;
  /**
   * Passed on even when it is 0, because only `undefined` leaves it out.
   */
  readonly minCoefficient?: number;
}

/**
 * Ties the runtime `kind` to the matching result type, so that callers of `useRollup` get the
 * fields of their own kind without a cast.
 */
const isOfKind = <Kind extends PortfolioRollupKind>(
  result: { readonly kind: PortfolioRollupKind },
  kind: Kind,
): result is PortfolioRollupResult<Kind> => result.kind === kind;

function useRollup<Kind extends PortfolioRollupKind>(
  kind: Kind,
  { clientContractId, clientUserId, rangeDays, since, minCoefficient }: RollupOptions = {},
) {
  const { userId, companyId } = useAuthStore();
  // Absent filters are left out entirely instead of being sent as null or an empty string. The
  // same object goes into the query key, so different filters have separate cache entries.
  const options = {
    ...(clientContractId && { clientContractId }),
    ...(clientUserId && { clientUserId }),
    ...(rangeDays !== undefined && { rangeDays }),
    ...(since && { since }),
    ...(minCoefficient !== undefined && { minCoefficient }),
  };
  const fetchRollup = ipcQueryFn(async () => {
    assertSession(userId, companyId);
    // Worked out at each fetch: with `rangeDays` 30 the window starts 30 days before that moment,
    // while the key holds only the 30 and stays stable. Without `rangeDays` it starts at the
    // epoch. An explicit `since` replaces this value, because `options` is spread after it.
    const start = new Date(rangeDays === undefined ? 0 : Date.now() - rangeDays * DAY_MS);
    return ipc.analytics.portfolioRollup({
      companyId: companyId ?? '',
      kind,
      since: start.toISOString(),
      ...options,
    });
  });
  return useQuery({
    queryKey: queryKeys.analytics.rollup(kind, companyId, userId, options),
    queryFn: async (context): Promise<PortfolioRollupResult<Kind>> => {
      const result = await fetchRollup(context);
      // Throwing puts a mismatched answer into the query's error state, so it is not cached as
      // data of this kind.
      if (!isOfKind(result, kind)) throw new Error('Invalid rollup request');
      return result;
    },
    ...whenKnown(userId, companyId),
    staleTime: 60_000,
  });
}

/**
 * Fixes the kind once per exported hook, which keeps the result type specific to it.
 */
const rollupHook =
  <Kind extends PortfolioRollupKind>(kind: Kind) =>
  (options?: RollupOptions) =>
    useRollup(kind, options);

export const useTrainingVolumeRollup = rollupHook('training-volume');
export const useCommunicationRollup = rollupHook('communication');
export const useCohortRetention = rollupHook('cohort');
export const useMuscleBalanceRollup = rollupHook('muscle-balance');
export const useMuscleLoadRollup = rollupHook('muscle-load');
export const useCorrelationsRollup = rollupHook('correlations');

export function usePRRollup(options?: RollupOptions) {
  const { data, error, isError, isLoading, isFetching, refetch } = useRollup(
    'personal-records',
    options,
  );
  const nameOf = usePersonNameResolver();
  // Splits again when the data or the name resolver changes, so names that arrive later still
  // reach the records.
  const records = useMemo(() => splitRecords(data?.records ?? [], nameOf), [data, nameOf]);
  // The split lists are there even before loading, made from an empty array; `data` stays
  // undefined until then, which lets callers tell "not loaded" from "no records".
  return { ...records, data: data && records, error, isError, isLoading, isFetching, refetch };
}

/** How all clients' consistency scores are spread, and what those with the lowest did lately. */
export function useEngagementRollup() {
  const { userId, companyId } = useAuthStore();
  return useIpcQuery(
    queryKeys.clients.engagementOverview(userId, companyId),
    async () => {
      assertSession(userId, companyId);
      return ipc.analytics.getEngagementOverview(companyId ?? '');
    },
    { ...whenKnown(userId, companyId), staleTime: 60_000, meta: { background: true } },
  );
}

/** The server wants a real client even for a company-wide job. Null while there is none. */
export const useCompanyClientAnchor = (): string | null =>
  useClients('', { pageSize: 1 }).clients[0]?.id ?? null;
