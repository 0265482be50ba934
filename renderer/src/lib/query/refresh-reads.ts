import { matchQuery, type Query, type QueryClient, type QueryKey } from '@tanstack/react-query';

/**
 * Marks every read that one of the keys reaches as outdated, and reads those on screen again.
 * Resolves when they show the new state.
 *
 * Each read runs once, however many keys reach it. One that is already under way may have missed
 * the change: it is let finish and then repeated, so that a stream of changes neither starves a
 * slow read nor piles up requests.
 */
export async function refreshReads(cache: QueryClient, keys: readonly QueryKey[]): Promise<void> {
  const isReached = (query: Query) => keys.some((queryKey) => matchQuery({ queryKey }, query));
  const refresh = (predicate: (query: Query) => boolean) =>
    cache.invalidateQueries({ predicate }, { cancelRefetch: false });

  const underWay = cache.getQueryCache().findAll({ fetchStatus: 'fetching', predicate: isReached });
  const repeated = underWay.map(async (query) => {
    await query.fetch().catch(() => undefined);
    await refresh((other) => other === query);
  });
  await Promise.all([refresh(isReached), ...repeated]);
}
