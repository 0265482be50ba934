import { QueryClientContext, type UseQueryOptions } from '@tanstack/react-query';
import { useContext } from 'react';
import { DrawnAhead } from '@/lib/tabs/drawn-ahead';
import { loadAhead } from './load-ahead';

/**
 * Starts the queries of a page that is drawn ahead. Otherwise they would start with the page's
 * effects, and those don't run before it is shown.
 */
export function useStartAhead(): (query: UseQueryOptions) => void {
  const client = useContext(QueryClientContext);
  const drawing = useContext(DrawnAhead);
  const isWanted = drawing === 'screenful' || drawing === 'whole';
  return ({ enabled = true, ...query }) => {
    if (!isWanted || !client || enabled !== true || client.getQueryState(query.queryKey)) return;
    // Not while rendering, since other components may show what the cache is doing.
    queueMicrotask(() => void loadAhead(client, query));
  };
}
