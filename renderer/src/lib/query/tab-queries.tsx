import {
  hashKey,
  type QueryClient,
  QueryClientContext,
  type QueryKey,
} from '@tanstack/react-query';
import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { DrawnAhead } from '@/lib/tabs/drawn-ahead';

/** The queries that one tab has used, by hash, and whether it frees them when it closes. */
type Used = Map<string, boolean>;

const UsedByTab = createContext<Used | null>(null);
const openTabs = new Set<Used>();
let lastClosed: Used = new Map();

interface TabQuery {
  readonly queryKey?: QueryKey;
  readonly gcTime?: number;
}

/**
 * Counts queries to the surrounding tab, if there is one, and has the cache keep them until it
 * closes. A hidden tab observes none of them; freed after some minutes, they would leave its page
 * without data when it is shown again, and the page would close the forms inside with their drafts.
 */
export function useCountToTab(): <Query extends TabQuery>(query: Query) => Query {
  const used = useContext(UsedByTab);
  // A page that is only drawn ahead never closes.
  const isOpen = useContext(DrawnAhead) === null;
  return (query) => {
    if (!used || !query.queryKey) return query;
    // The cache needs the hash as well.
    const queryHash = hashKey(query.queryKey);
    // A query that names its own lifetime is meant to outlive its page, or to end before.
    const isFreed = query.gcTime === undefined;
    used.set(queryHash, isFreed && used.get(queryHash) !== false);
    return { ...query, queryHash, ...(isFreed && isOpen && { gcTime: Number.POSITIVE_INFINITY }) };
  };
}

/** A hidden tab observes nothing, so the cache alone can't tell that it still shows a query. */
function drop(client: QueryClient, used: Used): void {
  const cache = client.getQueryCache();
  const others = [...openTabs, lastClosed];
  for (const [hash, isFreed] of used) {
    const query = cache.get(hash);
    if (!query || !isFreed || query.getObserversCount() > 0) continue;
    if (!others.some((tab) => tab.has(hash))) cache.remove(query);
  }
}

/**
 * Frees what a tab has read once it is closed, instead of minutes later. Only the last closed tab
 * keeps its data, since that is the one most often opened again.
 */
export function TabQueries({ children }: { children: ReactNode }) {
  const client = useContext(QueryClientContext);
  const [used] = useState<Used>(() => new Map());
  useEffect(() => {
    openTabs.add(used);
    return () => {
      const closedBefore = lastClosed;
      openTabs.delete(used);
      lastClosed = used;
      if (client) drop(client, closedBefore);
    };
  }, [client, used]);
  return <UsedByTab value={used}>{children}</UsedByTab>;
}
