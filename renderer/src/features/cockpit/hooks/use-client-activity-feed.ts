import type { ActivityEventType } from '@shared/activity/activity-feed';
import { useCallback, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { ipcQueryFn } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { useInfiniteQuery } from '@/lib/query/view-query';

export interface FeedScope {
  readonly from: string;
  readonly to: string;
  /** The selection's `timeframeKey`. */
  readonly key: string;
}

export type UseActivityFeedResult = ReturnType<typeof useClientActivityFeed>;

/** Without a scope the feed is unscoped; a null scope means "not resolved yet" and keeps it idle. */
export function useClientActivityFeed(
  clientId: Id,
  contractId: Id,
  types?: readonly ActivityEventType[],
  scope?: FeedScope | null,
) {
  const { language } = useTranslation().i18n;
  const query = useInfiniteQuery({
    queryKey: queryKeys.clientActivity.feed(clientId, contractId, types, {
      scope: scope === undefined ? 'unscoped' : scope,
      language,
    }),
    queryFn: (context) =>
      ipcQueryFn(() =>
        ipc.clientActivity.list({
          clientUserId: clientId ?? '',
          clientContractId: contractId ?? '',
          language,
          ...(context.pageParam && { cursor: context.pageParam }),
          ...(types && types.length > 0 && { types }),
          ...(scope && { from: scope.from, to: scope.to }),
        }),
      )(context),
    initialPageParam: '',
    getNextPageParam: ({ nextCursor }) => nextCursor,
    enabled: Boolean(clientId && contractId) && scope !== null,
  });
  const { data, hasNextPage, fetchNextPage } = query;

  return {
    rows: useMemo(() => data?.pages.flatMap(({ rows }) => rows) ?? [], [data]),
    isLoading: query.isLoading,
    isFetching: query.isFetching,
    isFetchingNextPage: query.isFetchingNextPage,
    hasNextPage,
    fetchNextPage: useCallback(() => {
      // Joins a read in flight instead of starting another.
      if (hasNextPage) void fetchNextPage({ cancelRefetch: false });
    }, [hasNextPage, fetchNextPage]),
    error: query.error,
    refetch: query.refetch,
  };
}
