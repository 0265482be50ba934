import { looksLikeBarcode } from '@shared/nutrition/food-filter';
import type { SearchDomain, SearchSurface } from '@shared/usage/search';
import { useEffect, useEffectEvent, useRef } from 'react';
import { ipc } from '@/lib/ipc';

/** Long enough that the letters on the way to a word aren't searches of their own. */
const SETTLED_MS = 1000;

const ignore = () => undefined;

/**
 * Reports a catalogue search once it has settled, and returns the function that reports the opened
 * result. `resultCount` is undefined while the query's results are loading.
 */
export function useSearchReport(
  domain: SearchDomain,
  surface: SearchSurface,
  text: string,
  resultCount: number | undefined,
) {
  const query = text.trim();
  const trigger = looksLikeBarcode(query) ? 'barcode' : 'typed';
  const search = { domain, surface, trigger, query };
  const reported = useRef('');

  function reportSearch(): void {
    if (query === reported.current || (query && resultCount === undefined)) return;
    reported.current = query;
    if (query && resultCount !== undefined)
      ipc.searchAnalytics.recordSearch({ ...search, resultCount }).catch(ignore);
  }

  const onSettled = useEffectEvent(reportSearch);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change restarts the wait
  useEffect(() => {
    const timer = setTimeout(() => onSettled(), SETTLED_MS);
    return () => clearTimeout(timer);
  }, [query, resultCount]);

  /** `results` are the rows as they are shown; the first has rank 0. */
  return (entityId: string, results: readonly { readonly id: string }[]): void => {
    const rank = results.findIndex(({ id }) => id === entityId);
    if (!query || rank < 0) return;
    reportSearch();
    ipc.searchAnalytics
      .recordClick({ ...search, entityKind: domain, entityId, rank })
      .catch(ignore);
  };
}
