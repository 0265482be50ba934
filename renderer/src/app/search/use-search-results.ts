import { useLayoutEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useDebouncedValue } from '@/hooks/use-debounced-value';
import { keepPreviousData, useQuery } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { useGlobalSearchStore } from './global-search-store';
import { type SearchOutcome, searchEverything } from './search-sources';

const DEBOUNCE_MS = 120;
const NOTHING: SearchOutcome = { results: [], cut: [], failed: [] };

/** Keeps the store's results in step with its query. The last ones stay until the next arrive. */
export function useSearchResults() {
  const { t, i18n } = useTranslation();
  const { language } = i18n;
  const { userId: actorId, companyId } = useAuthStore();
  const typed = useGlobalSearchStore((search) => search.query.trim());
  const query = useDebouncedValue(typed, DEBOUNCE_MS);
  const { data, isFetching, refetch } = useQuery({
    queryKey: ['globalSearch', useActorScope(), language, query],
    queryFn: () => (query ? searchEverything({ query, actorId, companyId, language, t }) : NOTHING),
    placeholderData: keepPreviousData,
    // No change of a table refreshes this key, so nothing is kept for a later search.
    gcTime: 0,
  });
  const { results, cut, failed } = (typed && data) || NOTHING;
  useLayoutEffect(() => useGlobalSearchStore.getState().setResults(results), [results]);
  return { cut, failed, refetch, isLoading: typed !== '' && (typed !== query || isFetching) };
}
