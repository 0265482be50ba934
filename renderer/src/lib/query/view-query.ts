import * as cache from '@tanstack/react-query';
import { useStartAhead } from './start-ahead';
import { useStartsOnly } from './starts-queries';
import { useCountToTab } from './tab-queries';
import { useViewQuerying } from './view-activity';

/**
 * The pages' entry to the query cache. It offers all that the cache does, but a query of a hidden
 * view neither runs nor renders again until the view is shown.
 */
export * from '@tanstack/react-query';

interface Read {
  readonly queryKey?: cache.QueryKey;
}

interface ReadList {
  readonly queries: readonly cache.UseQueryOptions[];
}

/**
 * It stays subscribed, though it hears nothing: the cache frees a query that nobody observes after
 * some minutes. The page would come back without data, and close the forms inside with their drafts.
 */
const hideRead = <Options extends object>(options: Options): Options => ({
  ...options,
  enabled: false,
  notifyOnChangeProps: [],
});

const hideReads = <Options extends ReadList>(options: Options): Options => ({
  ...options,
  queries: options.queries.map(hideRead),
});

function useRead<Options extends Read>(options: Options): Options {
  const counted = useCountToTab()(options);
  const query = useStartsOnly() ? { ...counted, notifyOnChangeProps: [] } : counted;
  return useViewQuerying() ? query : hideRead(query);
}

function useReads<Options extends ReadList>(options: Options): Options {
  options.queries.forEach(useCountToTab());
  options.queries.forEach(useStartAhead());
  return useViewQuerying() ? options : hideReads(options);
}

// Hiding changes values, never types: each query keeps the cache's own signature.
export const useQuery = ((options: cache.UseQueryOptions, client?: cache.QueryClient) => {
  useStartAhead()(options);
  return cache.useQuery(useRead(options), client);
}) as typeof cache.useQuery;

export const useInfiniteQuery = ((
  options: cache.UseInfiniteQueryOptions,
  client?: cache.QueryClient,
) => {
  useStartAhead()(options);
  const query = cache.useInfiniteQuery(useRead(options), client);
  // Read before the earlier pages, a further one would make these pass for fresh.
  return useViewQuerying() ? query : { ...query, fetchNextPage: async () => query };
}) as typeof cache.useInfiniteQuery;

export const useQueries = ((
  options: Parameters<typeof cache.useQueries>[0],
  client?: cache.QueryClient,
) => cache.useQueries(useReads(options), client)) as typeof cache.useQueries;
