/*
 * Reads a client's metric entries for three purposes: a paged history, the newest entry of each
 * key, and whether a key is still open to typing. All three go through `readEntries`, and their
 * query keys include company and user, so that cached answers aren't shared between viewers. The
 * history asks for its metrics together; the other two send one small request per key.
 */
import type { MetricEntriesArgs } from '@shared/activity/metric-entries';
import { HUMAN_SOURCE_TYPES } from '@shared/metrics/active-sources';
import type { EntityRows } from '@shared/sdk/table-row';
import { useMemo } from 'react';
import { useCompanyId } from '@/hooks/use-company-id';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { combineReads } from '@/lib/query/read-state';
import { useInfiniteQuery, useQueries } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { canLogManualEntry } from '../lib/entry-rules';

export type MetricEntry = EntityRows['metricEntries'];

const PAGE_SIZE = 100;
const KEPT_MS = 60_000;

/**
 * Gives one cache key to any order or repetition: ['b', 'a', 'b'] and ['a', 'b'] both become ['a',
 * 'b'].
 */
const sortedSet = (keys: readonly string[]): string[] => [...new Set(keys)].sort();

/**
 * Reads stay disabled until client, company and user are all known.
 */
function useViewer(clientId: string) {
  const companyId = useCompanyId();
  const userId = useAuthStore((state) => state.userId);
  return { companyId, userId, enabled: Boolean(clientId && companyId && userId) };
}

/**
 * The request itself doesn't receive the signal and runs on after a cancellation. The two checks
 * keep a cancelled read from starting, or from delivering its page.
 */
async function readEntries(
  clientUserId: string,
  metricKeys: readonly string[],
  query: Omit<MetricEntriesArgs, 'clientUserId' | 'metricKeys'>,
  signal: AbortSignal,
) {
  signal.throwIfAborted();
  const page = unwrap(
    await ipc.clientActivity.metricEntries({ clientUserId, metricKeys, ...query }),
  );
  signal.throwIfAborted();
  return page;
}

/** A client's entries of some metrics, newest first, a page at a time. */
export function useClientProgressHistory(clientId: string, metricKeys: readonly string[]) {
  const { companyId, userId, enabled } = useViewer(clientId);
  const keys = sortedSet(metricKeys);
  const { data, error, isFetching, hasNextPage, fetchNextPage, refetch } = useInfiniteQuery({
    queryKey: queryKeys.clients.progressHistory(clientId, companyId, userId, keys),
    initialPageParam: 0,
    async queryFn({ pageParam: offset, signal }) {
      const query = { offset, limit: PAGE_SIZE };
      const page = await readEntries(clientId, keys, query, signal);
      // An empty page is only right at the end. At offset 100 of 250 it would leave the next
      // offset at 100, and the same page would be asked for again and again.
      if (page.items.length === 0 && offset < page.total) {
        throw new Error('Incomplete measurement history page');
      }
      return page;
    },
    // Advances by the rows received, not by the page size. With 250 entries the offsets are 0, 100
    // and 200; then 200 + 50 reaches the total, and undefined ends the paging.
    getNextPageParam: ({ items, total }, _pages, offset) =>
      offset + items.length < total ? offset + items.length : undefined,
    enabled: enabled && keys.length > 0,
    gcTime: KEPT_MS,
  });

  // An entry added between two pages pushes one that is already loaded onto the next.
  const entries = useMemo(() => {
    const seen = new Set<string>();
    const rows = data?.pages.flatMap(({ items }) => items) ?? [];
    // `add` returns the set, which is truthy, so the first row with an id passes and its repeats
    // drop out.
    return rows.filter(({ id }) => !seen.has(id) && seen.add(id));
  }, [data]);
  return {
    entries,
    total: data?.pages[0]?.total ?? 0,
    isLoaded: data !== undefined,
    error,
    isFetching,
    hasNextPage,
    refetch,
    // Does nothing while a fetch is running, so a scroll handler may call it repeatedly.
    loadMore(): void {
      if (hasNextPage && !isFetching) void fetchNextPage({ cancelRefetch: false });
    },
  };
}

/** The newest entry of each key, however far back it is: null without one, absent while loading. */
export function useLatestEntries(clientId: string, keys: readonly string[]) {
  const { companyId, userId, enabled } = useViewer(clientId);
  const unique = sortedSet(keys);
  const reads = useQueries({
    queries: unique.map((key) => ({
      queryKey: queryKeys.clients.progressLatest(clientId, companyId, userId, key),
      // Null says that the key has no entry; undefined is left to mean that the answer is still
      // outstanding.
      queryFn: async ({ signal }: { signal: AbortSignal }) =>
        (await readEntries(clientId, [key], { limit: 1 }, signal)).items[0] ?? null,
      enabled,
      gcTime: KEPT_MS,
    })),
  });
  // The reads come back in the order of `unique`, which is why the index can pair them with their
  // keys.
  return {
    ...combineReads(...reads),
    byKey: new Map(unique.map((key, index) => [key, reads[index]?.data])),
  };
}

/** The keys that a trainer may type: one row from a device, however old, closes a key. */
export function useClientProgressLogPermissions(clientId: string, metricKeys: readonly string[]) {
  const { companyId, userId, enabled } = useViewer(clientId);
  // Keys that are closed even without entries drop out before any request, and so appear in
  // neither set below.
  const candidates = sortedSet(metricKeys).filter((metricKey) =>
    canLogManualEntry({ metricKey, entries: [] }),
  );
  const reads = useQueries({
    queries: candidates.map((key) => ({
      queryKey: queryKeys.clients.progressLogPermission(clientId, companyId, userId, key),
      // Looks only for rows from other than human sources. One row is enough to fetch, since
      // `total` carries the answer: 0 leaves the key open.
      queryFn: async ({ signal }: { signal: AbortSignal }) =>
        (
          await readEntries(
            clientId,
            [key],
            { exceptSourceTypes: HUMAN_SOURCE_TYPES, limit: 1 },
            signal,
          )
        ).total === 0,
      enabled,
    })),
  });
  // A key without an answer has undefined as its data, which equals neither true nor false. It is
  // therefore neither offered for typing nor blamed on a device.
  const answered = (isAllowed: boolean) =>
    new Set(candidates.filter((_, index) => reads[index]?.data === isAllowed));
  return {
    allowedKeys: answered(true),
    deviceKeys: answered(false),
    error: combineReads(...reads).error,
    // Asks for every candidate again, including those already answered.
    retry: () => Promise.all(reads.map((read) => read.refetch())),
  };
}
