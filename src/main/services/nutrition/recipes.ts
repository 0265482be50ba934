import type {
  AssignRecipeInput,
  CompanyRecipeRow,
  CreateCompanyRecipeInput,
  PersonalRecipeRow,
} from '@shared/nutrition/recipes';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { type Endpoint, fetchList, fetchRecord } from '../sdk/call-endpoint';
import { feedPages } from '../sdk/feed-pages';
import { sendOnce } from '../sdk/send-once';

/** Drafts included. */
export const listCompanyRecipes = () =>
  fetchList<CompanyRecipeRow>('GET /api/v2/staff/company-recipes');

export async function listClientRecipes(): Promise<PersonalRecipeRow[]> {
  const recipes: PersonalRecipeRow[] = [];
  const pages = feedPages<PersonalRecipeRow>(ApiEndpoints.staffSyncPersonalRecipes, {
    limit: 200,
    // The feed begins with the oldest, and deleted recipes stay in it for ever.
    maxPages: 1000,
  });
  for await (const page of pages) recipes.push(...page.filter(({ deleted_at }) => !deleted_at));
  return recipes;
}

/** A dialog that is opened again names another id, so what the first has made is found by that one's. */
const create = <Row extends { readonly id: string }>(
  endpoint: Endpoint,
  { id, ...fields }: CreateCompanyRecipeInput | AssignRecipeInput,
  list: () => Promise<Row[]>,
  params: Readonly<Record<string, string>> = {},
): Promise<Row> =>
  sendOnce(
    [endpoint, params, fields],
    () => fetchRecord<Row>(endpoint, { params, body: { id, ...fields } }),
    async () => (await list()).find((row) => row.id === id),
  );

export const createCompanyRecipe = (recipe: CreateCompanyRecipeInput) =>
  create('POST /api/v2/staff/company-recipes', recipe, listCompanyRecipes);

export const assignRecipe = (contractId: string, recipe: AssignRecipeInput) =>
  create('POST /api/v2/staff/clients/:contractId/recipes', recipe, listClientRecipes, {
    contractId,
  });
