/*
 * Serves food search, a client's food market and the creation of foods. Each entry hands its
 * checked arguments to a function of `nutrition/foods`; search and creation build their own
 * failure responses, while the market leaves errors to the default.
 */
import type { FoodProduct } from '@shared/nutrition/food-product';
import { z } from 'zod';
import { createFood, readClientFoodMarket, searchFoods } from '../../nutrition/foods';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { pathId, relayed } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';
import { messageElse, relayFailure } from '../server-failure';

const filter = z.string().optional();
/**
 * A status of 503 gives the text `HTTP 503`.
 */
const searchFailure = relayFailure('food:search', ({ status }) => `HTTP ${status}`);

/** The server's food catalogue. The queries are open: without an account they find nothing. */
export class FoodIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    foodSearch: {
      label: 'Search foods',
      open: true,
      args: z.tuple([z.string(), z.int().min(1).optional(), filter, filter]),
      // An open entry also runs when nobody is signed in, so a missing token yields an empty list
      // without a call to `searchFoods`.
      run: (search) => (mainSdkService.getAuthToken() ? searchFoods(...search) : []),
      // A failed search still carries an empty `data` list, which comes last and so replaces a
      // `data` field of the failure.
      failure: (error, label) => ({ ...searchFailure(error, label), data: [] }),
    },
    foodClientMarket: {
      label: 'Load food market',
      open: true,
      args: z.tuple([pathId]),
      run: ([contractId]) => readClientFoodMarket(contractId),
    },
    foodCreate: {
      label: 'Create food',
      args: z.tuple([relayed<Partial<FoodProduct>>()]),
      run: ([food]) => createFood(food),
      failure: relayFailure('food:create', messageElse('HTTP')),
    },
  };
}
