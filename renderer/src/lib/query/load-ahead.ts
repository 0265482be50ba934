import type { FetchQueryOptions, QueryClient, QueryKey } from '@tanstack/react-query';
import { lacksRows } from './whole-tables';

/**
 * Never fails: the screen asks again, and shows the failure if it is opened at all. It also opens
 * without what the first synchronisation has still to bring.
 */
export const loadAhead = async <Data>(
  cache: QueryClient,
  query: FetchQueryOptions<Data>,
): Promise<void> => {
  if (!lacksRows(query)) await cache.prefetchQuery({ ...query, meta: { background: true } });
};

export const areLoaded = (
  cache: QueryClient,
  queries: readonly { readonly queryKey: QueryKey }[],
): boolean => queries.every(({ queryKey }) => cache.getQueryData(queryKey) !== undefined);
