import { QueryClientContext, type UseQueryOptions } from '@tanstack/react-query';
import { useContext } from 'react';
import { DrawnAhead } from '@/lib/tabs/drawn-ahead';
import { loadAhead } from './load-ahead';

/** A response that the cache doesn't keep would be gone before the page is shown. */
const isWorthStarting = ({ enabled = true, gcTime, meta }: UseQueryOptions): boolean =>
  enabled === true && gcTime !== 0 && !meta?.isCostly;

/**
 * Starts the queries of a page that is drawn ahead. Otherwise they would start with the page's
 * effects, and those don't run before it is shown.
 */
export function useStartAhead(): (query: UseQueryOptions) => void {
  const client = useContext(QueryClientContext);
  const drawing = useContext(DrawnAhead);
  const isWanted = drawing === 'screenful' || drawing === 'whole';
  return (options) => {
    if (!isWanted || !client || !isWorthStarting(options)) return;
    const { enabled: _, ...query } = options;
    // A rehearsal has left entries that nothing was requested for.
    const known = client.getQueryState(query.queryKey);
    if (known && (known.status !== 'pending' || known.fetchStatus !== 'idle')) return;
    // Not while rendering, since other components may show what the cache is doing.
    queueMicrotask(() => void loadAhead(client, query));
  };
}
