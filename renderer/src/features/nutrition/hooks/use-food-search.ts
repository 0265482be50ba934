/*
 * Looks up foods as somebody types and splits the answer by verification. The text is trimmed and
 * debounced into a query, which runs once it is long enough and the market is settled. The rows,
 * the counts and the usage report all derive from that one result, so they belong to the query and
 * may lag behind the text for a moment.
 */
import { defaultVerificationFilter, visibleResults } from '@shared/nutrition/food-filter';
import type { SearchSurface } from '@shared/usage/search';
import { useState } from 'react';
import { useDebouncedValue } from '@/hooks/use-debounced-value';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { useSearchReport } from '@/hooks/use-search-report';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { useQuery } from '@/lib/query/view-query';
import { useSettingsStore } from '@/stores/settings-store';
import { foodSearchQuery } from '../lib/food-search';

const TYPING_MS = 250;
const MIN_QUERY_LENGTH = 2;

export interface FoodSearchScope {
  /** Searches this client's market instead of the trainer's. */
  readonly contractId?: Id;
}

export function useFoodSearch(
  surface: SearchSurface,
  limit: number,
  { contractId }: FoodSearchScope = {},
) {
  const [text, setText] = useState('');
  const showUnverified = useSettingsStore((state) => state.showUnverifiedFoods);
  const ownMarket = useSettingsStore((state) => state.foodMarketCountry);
  // The setting only picks the first bucket; changing it later doesn't move a search that is
  // already open.
  const [bucket, setBucket] = useState(defaultVerificationFilter(showUnverified));
  // Stays idle without a contract, so the empty id is never sent.
  const market = useIpcQuery(
    queryKeys.nutrition.clientFoodMarket(contractId),
    () => ipc.food.clientMarket(contractId ?? ''),
    { enabled: Boolean(contractId) },
  );
  // Trimmed before the delay, so a trailing space starts no new search.
  const query = useDebouncedValue(text.trim(), TYPING_MS);
  const isAsked = query.length >= MIN_QUERY_LENGTH;
  // Waiting for the client's market avoids a first search in the trainer's own, which remains the
  // fallback if no country comes back.
  const { data, error, isFetching, refetch } = useQuery({
    ...foodSearchQuery(query, limit, market.data?.country ?? ownMarket),
    enabled: isAsked && !market.isLoading,
    // The list stays while the next letter is looked up.
    placeholderData: (previous) => (isAsked ? previous : undefined),
    // The view shows a failure in the place of its rows.
    meta: { background: true },
  });
  const found = data ?? [];
  const verified = visibleResults(found, 'verified').length;
  // Filtered here rather than in the request, so switching the bucket needs no new search.
  const rows = visibleResults(found, bucket);
  // While fetching, the data may still be the previous query's, so its length isn't reported under
  // the new one.
  const reportClick = useSearchReport(
    'food',
    surface,
    isAsked ? query : '',
    isFetching ? undefined : data?.length,
  );
  return {
    text,
    setText,
    bucket,
    setBucket,
    isAsked,
    error,
    isFetching,
    /** The rows are those of the text in the field. */
    isCurrent: !isFetching && query === text.trim(),
    refetch,
    isLoading: isAsked && !data && !error,
    rows,
    // Takes the visible rows, so a click is reported against the list as filtered by the bucket.
    reportOpened: (foodId: string) => reportClick(foodId, rows),
    counts: data && { verified, all: found.length, unverified: found.length - verified },
  };
}

export type FoodSearch = ReturnType<typeof useFoodSearch>;
