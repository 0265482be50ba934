/*
 * Searches foods on the server, reads a client's food market and creates new foods. Creating goes
 * through `sendOnce`, which is given the search as its way to look for a food that already exists.
 */
import { asRecord } from '@shared/core/guards';
import type { ClientFoodMarket, FoodProduct } from '@shared/nutrition/food-product';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { logger } from '../../logger';
import { callEndpoint, fetchRecord, recordsOf } from '../sdk/call-endpoint';
import { hasValues, sendOnce } from '../sdk/send-once';

/** Best match first. */
export async function searchFoods(
  q: string,
  limit = 20,
  country?: string,
  category?: string,
): Promise<FoodProduct[]> {
  // `||` turns an empty country or category into undefined as well.
  const query = { q, limit, country: country || undefined, category: category || undefined };
  return recordsOf(asRecord(await callEndpoint(ApiEndpoints.foodSearch, { query })).results);
}

/** Never fails: the search works without a market, too. */
export const readClientFoodMarket = (contractId: string): Promise<ClientFoodMarket> =>
  fetchRecord<ClientFoodMarket>('GET /api/v2/staff/clients/:contractId/food-market', {
    params: { contractId },
  }).catch((error) => {
    logger.warn('[IPC] food:clientMarket failed:', error);
    return { country: null, source: 'unset' };
  });

/**
 * The food's own fields form the key. The lookup takes up to 100 results for the name and picks
 * the first that `hasValues(food)` accepts.
 */
export const createFood = (food: Partial<FoodProduct>): Promise<FoodProduct> =>
  sendOnce(
    ['food', food],
    () => fetchRecord<FoodProduct>('POST /api/v2/food', { body: food }),
    async () => (await searchFoods(food.name ?? '', 100)).find(hasValues(food)),
  );
