import {
  QueryClientContext,
  type UseInfiniteQueryOptions,
  type UseQueryOptions,
} from '@tanstack/react-query';
import { useContext, useReducer } from 'react';
import { DrawnAhead } from '@/lib/tabs/drawn-ahead';
import { whenCalm } from '../when-calm';
import { loadAhead } from './load-ahead';

type Query = UseQueryOptions | UseInfiniteQueryOptions;

/** A response that the cache doesn't keep would be gone before the page is shown. */
const isWorthStarting = ({ enabled = true, gcTime, meta }: Query): boolean =>
  enabled === true && gcTime !== 0 && !meta?.isCostly;

/**
 * Starts the queries of a page that is drawn ahead, and renders again with their responses.
 * Otherwise both would wait for the page's effects, and those don't run before it is shown.
 */
export function useStartAhead(): (query: Query) => void {
  const client = useContext(QueryClientContext);
  const [, render] = useReducer((responses: number) => responses + 1, 0);
  const isWanted = useContext(DrawnAhead) === 'anticipation';
  return (options) => {
    if (!isWanted || !client || !isWorthStarting(options)) return;
    const { enabled: _, ...query } = options;
    const isPending = () =>
      (client.getQueryState(query.queryKey)?.status ?? 'pending') === 'pending';
    if (!isPending()) return;
    // Not while rendering, since other components may show what the cache is doing.
    queueMicrotask(async () => {
      await loadAhead(client, query);
      // Each rendering would begin the page anew.
      await whenCalm();
      // A superseded request leaves nothing to draw, and rendering would only repeat it.
      if (!isPending()) render();
    });
  };
}
