import type { QueryClient, QueryKey } from '@tanstack/react-query';
import { matchQuery } from '@tanstack/react-query';

/**
 * Marks every read that one of the keys reaches as outdated, and reads those on screen again.
 * Resolves when they show the new state.
 *
 * Each read runs once, however many keys reach it. One that is already under way may have missed
 * the change: it is let finish and then repeated, so that a stream of changes neither starves a
 * slow read nor piles up requests.
 */
export async function refreshReads(cache: QueryClient, keys: readonly QueryKey[]): Promise<void> {
  const underWay = new Set(
    cache.getQueryCache().findAll({ fetchStatus: 'fetching', predicate: isReached }),
  );
  await cache.invalidateQueries({ predicate: isReached }, { cancelRefetch: false });
  if (underWay.size > 0) {
    const missed = (query: Parameters<typeof isReached>[0]) => underWay.has(query);
    await cache.invalidateQueries({ predicate: missed }, { cancelRefetch: false });
  }

  function isReached(query: Parameters<typeof matchQuery>[1]): boolean {
    return keys.some((queryKey) => matchQuery({ queryKey }, query));
  }
}
