import type { CompanyRecipeRow, PersonalRecipeRow } from '@shared/nutrition/recipes';
import { ApiEndpoints } from '@shared/sdk/generated/endpoints';
import { fetchList } from '../sdk/call-endpoint';
import { feedPages } from '../sdk/feed-pages';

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
