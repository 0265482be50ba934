import { matchQuery, type Query, type QueryClient, type QueryKey } from '@tanstack/react-query';
import { lacksRows } from './whole-tables';

/**
 * Marks every query that one of the keys matches as stale, and refetches those on screen. Resolves
 * when they show the new state.
 *
 * Each query runs once, however many keys match it. One that is already in flight may have missed
 * the change: it finishes and is then repeated, so that a stream of changes neither starves a slow
 * query nor piles up requests.
 */
export async function refreshReads(cache: QueryClient, keys: readonly QueryKey[]): Promise<void> {
  const isReached = (query: Query) => keys.some((queryKey) => matchQuery({ queryKey }, query));
  const isReadable = (query: Query) => isReached(query) && !lacksRows(query);
  const refresh = (predicate: (query: Query) => boolean) =>
    cache.invalidateQueries({ predicate }, { cancelRefetch: false });

  // Those whose tables are still on their way run when these are there, for which no write waits.
  void refresh((query) => isReached(query) && lacksRows(query));
  const underWay = cache
    .getQueryCache()
    .findAll({ fetchStatus: 'fetching', predicate: isReadable });
  const repeated = underWay.map(async (query) => {
    await query.fetch().catch(() => undefined);
    await refresh((other) => other === query);
  });
  await Promise.all([refresh(isReadable), ...repeated]);
}
