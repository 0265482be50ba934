/*
 * Reads a client's activity feed page by page over IPC and gives components one flat list of rows.
 * The query options define key, paging and the reuse of cached rows, while the hook decides when
 * the query may run. During a refetch the query function compares the first page with the cached
 * one and reports a change to the hook. The hook then shows that page together with the old rows
 * until the cache holds the new pages.
 */
import type { ActivityEventType, ActivityListResult } from '@shared/activity/activity-feed';
import { useCallback, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ipcQueryFn } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { type InfiniteData, infiniteQueryOptions, useInfiniteQuery } from '@/lib/query/view-query';
import { keepingSameFeed, reusingRows, rowsOf, withFreshStart } from '../lib/feed-refresh';
import type { FeedScope } from '../lib/timeframe-window';

type FeedData = InfiniteData<ActivityListResult>;

export interface FeedRequest {
  readonly clientId: Id;
  readonly contractId: Id;
  readonly language: string;
  readonly types?: readonly ActivityEventType[] | undefined;
  readonly scope?: FeedScope | null | undefined;
}

/** `onFreshStart` gets a changed first page while the others are still being read again. */
export const activityFeedQuery = (
  { clientId, contractId, language, types, scope }: FeedRequest,
  onFreshStart?: (page: ActivityListResult, replaced: FeedData['pages']) => void,
) =>
  infiniteQueryOptions({
    queryKey: queryKeys.clientActivity.feed(clientId, contractId, types, {
      scope: scope === undefined ? 'unscoped' : scope,
      language,
    }),
    // Runs once for each page. Optional arguments are added only when they are set, so an empty
    // list of types is sent as no filter at all, just like a missing one.
    async queryFn(context) {
      const { client, queryKey, pageParam: cursor } = context;
      const result = await ipcQueryFn(() =>
        ipc.clientActivity.list({
          clientUserId: clientId ?? '',
          clientContractId: contractId ?? '',
          language,
          ...(cursor && { cursor }),
          ...(types && types.length > 0 && { types }),
          ...(scope && { from: scope.from, to: scope.to }),
        }),
      )(context);
      // Looked up after the answer has arrived. During a refetch the cache still holds the former
      // pages here, because new ones are stored only when all of them are in. On a first load
      // there are none.
      const known = client.getQueryData<FeedData>(queryKey)?.pages;
      const page = reusingRows(result, known);
      // Compares by identity, so a page counts as unchanged only if `reusingRows` hands back the
      // cached object. Later pages have a cursor and are not reported, nor is a first load, which
      // has nothing to replace.
      if (!cursor && known && page !== known[0]) onFreshStart?.(page, known);
      return page;
    },
    // Takes the place of the query library's own structural comparison when a result is stored.
    structuralSharing: (former, fresh) => keepingSameFeed(former as FeedData, fresh as FeedData),
    initialPageParam: '',
    // A null cursor ends the feed and turns `hasNextPage` false.
    getNextPageParam: ({ nextCursor }) => nextCursor,
  });

export type UseActivityFeedResult = ReturnType<typeof useClientActivityFeed>;

/** Without a scope the feed is unscoped; a null scope means "not resolved yet" and keeps it idle. */
export function useClientActivityFeed(
  clientId: Id,
  contractId: Id,
  types?: readonly ActivityEventType[],
  scope?: FeedScope | null,
) {
  const { language } = useTranslation().i18n;
  // The cache shows a refresh only once every loaded page is read again. Most changes are in the first.
  const [freshStart, setFreshStart] = useState<{ page: ActivityListResult; replaces: unknown }>();
  const query = useInfiniteQuery({
    ...activityFeedQuery({ clientId, contractId, language, types, scope }, (page, replaces) =>
      setFreshStart({ page, replaces }),
    ),
    enabled: Boolean(clientId && contractId) && scope !== null,
  });
  const { data, hasNextPage, fetchNextPage } = query;

  return {
    rows: useMemo(() => {
      // The fresh page applies only while the cache holds the very `pages` array that it was
      // compared with. As soon as another array is there, after the refetch or for another scope,
      // the plain rows are back. That is why `freshStart` needs no reset.
      const rows = rowsOf(data?.pages);
      return data && freshStart?.replaces === data.pages
        ? withFreshStart(freshStart.page, rows)
        : rows;
    }, [data, freshStart]),
    isLoading: query.isLoading,
    isFetching: query.isFetching,
    isFetchingNextPage: query.isFetchingNextPage,
    hasNextPage,
    fetchNextPage: useCallback(() => {
      // Joins a query in flight instead of starting another.
      if (hasNextPage) void fetchNextPage({ cancelRefetch: false });
    }, [hasNextPage, fetchNextPage]),
    error: query.error,
    refetch: query.refetch,
  };
}
