import {
  hashKey,
  type QueryClient,
  QueryClientContext,
  type QueryKey,
} from '@tanstack/react-query';
import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';

/** The hashes of the queries that one tab has used. */
type Used = Set<string>;

const UsedByTab = createContext<Used | null>(null);
let lastClosed: Used = new Set();

/** Counts queries to the surrounding tab, if there is one. They keep the hash, which the cache needs. */
export function useCountToTab(): <Query extends { readonly queryKey?: QueryKey }>(
  query: Query,
) => Query {
  const used = useContext(UsedByTab);
  return (query) => {
    if (!used || !query.queryKey) return query;
    const queryHash = hashKey(query.queryKey);
    used.add(queryHash);
    return { ...query, queryHash };
  };
}

/** Drops what no other tab shows, hidden or not. */
function drop(client: QueryClient, used: Used): void {
  const cache = client.getQueryCache();
  for (const hash of used) {
    const query = cache.get(hash);
    if (!query || query.getObserversCount() > 0 || lastClosed.has(hash)) continue;
    // A query that names its own lifetime is meant to outlive its page.
    if (query.options.gcTime === undefined) cache.remove(query);
  }
}

/**
 * Frees what a tab has read once it is closed, instead of minutes later. Only the last closed tab
 * keeps its data, since that is the one most often opened again.
 */
export function TabQueries({ children }: { children: ReactNode }) {
  const client = useContext(QueryClientContext);
  const [used] = useState<Used>(() => new Set());
  useEffect(
    () => () => {
      const closedBefore = lastClosed;
      lastClosed = used;
      if (client) drop(client, closedBefore);
    },
    [client, used],
  );
  return <UsedByTab value={used}>{children}</UsedByTab>;
}
