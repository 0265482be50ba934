/*
 * Describes the cached food search for the query library: its key, its fetch over IPC and how long
 * a result stays fresh.
 */
import type { FoodProduct } from '@shared/nutrition/food-product';
import { i18n } from '@/i18n';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';

const FRESH_MS = 60_000;

async function searchFoods(
  query: string,
  limit: number,
  country?: string,
  category?: string,
): Promise<readonly FoodProduct[]> {
  // An empty search returns at once, without an IPC call.
  if (!query) return [];
  const reply = await ipc.food.search(query, limit, country, category || undefined);
  // Covers a failure that carries no error of its own.
  if (!reply.success && !reply.error) throw new Error(i18n.t('nutrition.foodDb.searchFailed'));
  return unwrap(reply) ?? [];
}

/** The one query behind every food search, so that a key never holds two shapes of result. */
export function foodSearchQuery(query: string, limit: number, country?: string, category?: string) {
  // Trimmed before the key is built, so "oat" and "oat " share one cached result.
  const text = query.trim();
  return {
    queryKey: queryKeys.nutrition.foodSearch(text, limit, country, category),
    queryFn: () => searchFoods(text, limit, country, category),
    staleTime: FRESH_MS,
  };
}
