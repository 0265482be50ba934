import type { CompanyChange } from '../company-change';
import { event, request } from '../member';

/** Foods and recipes. */
export const recipeMembers = {
  foodSearch: request<
    [query: string, limit?: number, country?: string, category?: string],
    readonly unknown[]
  >('food:search'),
  foodClientMarket: request<[contractId: string], unknown>('food:clientMarket'),
  listCompanyRecipes: request<[], readonly unknown[]>('recipes:company:list'),
  createCompanyRecipe: request<[input: unknown], unknown>('recipes:company:create'),
  updateCompanyRecipe: request<[recipeId: string, input: unknown], unknown>(
    'recipes:company:update',
  ),
  publishCompanyRecipe: request<[recipeId: string, published: boolean], unknown>(
    'recipes:company:publish',
  ),
  deleteCompanyRecipe: request<[recipeId: string]>('recipes:company:delete'),
  listClientRecipes: request<[], readonly unknown[]>('recipes:client:list'),
  assignClientRecipe: request<[contractId: string, input: unknown], unknown>(
    'recipes:client:assign',
  ),
  onRecipesChanged: event<CompanyChange & { readonly kind: 'company' | 'client' }>(
    'recipes:changed',
  ),
};
