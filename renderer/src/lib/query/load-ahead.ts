import type {
  FetchInfiniteQueryOptions,
  FetchQueryOptions,
  QueryClient,
  QueryKey,
} from '@tanstack/react-query';
import { lacksRows } from './whole-tables';

type Query<Data> = FetchQueryOptions<Data>;
type PagedQuery<Data, Position> = FetchInfiniteQueryOptions<Data, Error, Data, QueryKey, Position>;

const isPaged = <Data, Position>(
  query: Query<Data> | PagedQuery<Data, Position>,
): query is PagedQuery<Data, Position> => 'initialPageParam' in query;

/**
 * Never fails: the screen asks again, and shows the failure if it is opened at all. It also opens
 * without what the first synchronisation has still to bring.
 */
export async function loadAhead<Data, Position = never>(
  cache: QueryClient,
  query: Query<Data> | PagedQuery<Data, Position>,
): Promise<void> {
  if (lacksRows(query)) return;
  const meta = { background: true };
  if (isPaged(query)) await cache.prefetchInfiniteQuery({ ...query, meta });
  else await cache.prefetchQuery({ ...query, meta });
}

export const areLoaded = (
  cache: QueryClient,
  queries: readonly { readonly queryKey: QueryKey }[],
): boolean => queries.every(({ queryKey }) => cache.getQueryData(queryKey) !== undefined);
