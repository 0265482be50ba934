/*
 * Lets a user search foods, fetch them by id and add their own, and tells staff which food market
 * a client's profile names. Search and lookup both read foodsOf anew on each request, so an added
 * food is available to its creator from the next one on. The search filters first, then ranks with
 * matchBand, and cuts to the limit last.
 */
import { randomUUID } from 'node:crypto';
import { clamp } from '@shared/core/numbers';
import { looksLikeBarcode } from '@shared/nutrition/food-filter';
import { z } from 'zod';
import { Collection } from '../company/collection';
import type { Documents } from '../company/documents';
import { badRequest } from '../http/refusal';
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { type CatalogueFood, FOOD_CATALOGUE } from './food-catalogue';

const MAX_RESULTS = 100;

/** 0 is the best match; -1 means no match. */
function matchBand({ product, alias }: CatalogueFood, query: string): number {
  // A query that looks like a barcode matches the exact code or nothing; names are not tried.
  if (looksLikeBarcode(query)) return product.barcode === query ? 0 : -1;
  const names = [product.name.toLowerCase(), alias];
  const text = [...names, product.brand ?? ''].join(' ').toLowerCase();
  // The tests run from strict to loose, and the position of the first that holds is the band. For
  // rolled oats, 'rolled oats' gives 0, 'rolled' 1, 'oats' 2 and 'oats haferflocken' 3. The query
  // has to arrive in lower case.
  return [
    names.includes(query),
    names.some((name) => name.startsWith(query)),
    text.includes(` ${query}`),
    query.split(/\s+/).every((word) => text.includes(word)),
  ].indexOf(true);
}

const CREATED = 'created-foods';

/**
 * The loose object keeps fields it doesn't know, so nutrients sent along with a new food are
 * stored too.
 */
const draftSchema = z.looseObject({ name: z.string().trim().min(1), brand: z.string().nullish() });
const createdSchema = draftSchema.extend({ id: z.string(), source: z.string() });

/** The common catalogue, followed by what this user has added. */
const foodsOf = (documents: Documents, userId: string): CatalogueFood[] => [
  ...FOOD_CATALOGUE,
  ...new Collection(documents, CREATED)
    .all(userId)
    .map((entry) => ({ product: createdSchema.parse(entry), alias: '', market: null })),
];

export const routes: RouteFamily = ({ database, documents, reach }) => [
  route('GET /api/v2/food/search', ({ request: { query }, caller }) => {
    // Without a search text every food gets band -1, and the result is empty.
    const text = query.get('q')?.trim().toLowerCase();
    const [country, category] = [query.get('country') ?? 'DE', query.get('category')];
    // Only an explicit false hides unverified foods; a missing profile or setting shows them.
    // Users' own foods are stored as unverified, so the setting hides those as well.
    const showsUnverified =
      database.get('profiles', caller.userId)?.show_unverified_foods !== false;
    // A food without a market passes for any country. A limit that is missing, 0 or not a number
    // becomes 20, while 500 is cut to 100 and -5 raised to 1.
    const results = foodsOf(documents, caller.userId)
      .filter(
        ({ product, market }) =>
          (market ?? country) === country &&
          (!category || product.category === category) &&
          (showsUnverified || product.verified),
      )
      .map((food) => ({ food, band: text ? matchBand(food, text) : -1 }))
      .filter(({ band }) => band >= 0)
      .sort((a, b) => a.band - b.band)
      .slice(0, clamp(Number(query.get('limit')) || 20, 1, MAX_RESULTS))
      .map(({ food }) => food.product);
    return json({ results });
  }),

  route('GET /api/v2/food/by-ids', ({ request: { query }, caller }) => {
    // Without `ids` the set is empty and so is the result. Foods come back in the order of the
    // catalogue, not in the order asked for, and unknown ids are skipped.
    const ids = new Set(query.get('ids')?.split(','));
    const products = foodsOf(documents, caller.userId).map(({ product }) => product);
    return json({ results: products.filter(({ id }) => ids.has(id)) });
  }),

  route('POST /api/v2/food', ({ request, caller }) => {
    const { success, data } = draftSchema.safeParse(request.json());
    if (!success) throw badRequest('A food needs a name');
    // The fixed fields come after the spread, so a body can't choose its own id or source or
    // declare itself verified.
    const product = { ...data, id: randomUUID(), source: 'user', verified: false };
    return json(new Collection(documents, CREATED).put(caller.userId, product), 201);
  }),

  route('GET /api/v2/staff/clients/:contractId/food-market', ({ params, caller }) => {
    const { client_id } = reach.row(caller, 'client_contracts', params.contractId);
    const country = database.get('profiles', client_id)?.food_market_country ?? null;
    return json({ country, source: country ? 'profile' : 'unset' });
  }),
];
