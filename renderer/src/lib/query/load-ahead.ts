import type { FetchQueryOptions, QueryClient, QueryKey } from '@tanstack/react-query';

/** Never fails: the screen asks again, and shows the failure if it is opened at all. */
export const loadAhead = <Data>(
  cache: QueryClient,
  query: FetchQueryOptions<Data>,
): Promise<void> => cache.prefetchQuery({ ...query, meta: { background: true } });

export const areLoaded = (
  cache: QueryClient,
  queries: readonly { readonly queryKey: QueryKey }[],
): boolean => queries.every(({ queryKey }) => cache.getQueryData(queryKey) !== undefined);
