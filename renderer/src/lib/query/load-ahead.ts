import type { FetchQueryOptions, QueryClient } from '@tanstack/react-query';

/** Never fails: the screen asks again, and shows the failure if it is opened at all. */
export const loadAhead = <Data>(
  cache: QueryClient,
  query: FetchQueryOptions<Data>,
): Promise<void> => cache.prefetchQuery({ ...query, meta: { background: true } });
