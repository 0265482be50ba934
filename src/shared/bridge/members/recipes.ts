/*
 * Covers food products, the recipes of a company and those assigned to clients. A company recipe
 * is created, updated and published in separate calls, each of which returns the row to show next.
 * Assigning goes by contract id and gives a personal row, a different type from the company's.
 */
import type { ClientFoodMarket, FoodProduct } from '../../nutrition/food-product';
import type {
  AssignRecipeInput,
  CompanyRecipeRow,
  CreateCompanyRecipeInput,
  PersonalRecipeRow,
  UpdateCompanyRecipeInput,
} from '../../nutrition/recipes';
import type { CompanyChange } from '../company-change';
import { event, request } from '../member';

/**
 * `publishCompanyRecipe` also withdraws a recipe when `published` is false. `onRecipesChanged`
 * names the `kind` that changed, so a page can reload only the list concerned. `foodCreate`
 * accepts a partial product, so the compiler doesn't catch a missing field.
 */
export const recipeMembers = {
  foodSearch: request<
    [query: string, limit?: number, country?: string, category?: string],
    readonly FoodProduct[]
  >('food:search'),
  foodClientMarket: request<[contractId: string], ClientFoodMarket>('food:clientMarket'),
  foodCreate: request<[product: Partial<FoodProduct>], FoodProduct>('food:create'),
  listCompanyRecipes: request<[], readonly CompanyRecipeRow[]>('recipes:company:list'),
  createCompanyRecipe: request<[input: CreateCompanyRecipeInput], CompanyRecipeRow>(
    'recipes:company:create',
  ),
  updateCompanyRecipe: request<
    [recipeId: string, input: UpdateCompanyRecipeInput],
    CompanyRecipeRow
  >('recipes:company:update'),
  publishCompanyRecipe: request<[recipeId: string, published: boolean], CompanyRecipeRow>(
    'recipes:company:publish',
  ),
  deleteCompanyRecipe: request<[recipeId: string]>('recipes:company:delete'),
  listClientRecipes: request<[], readonly PersonalRecipeRow[]>('recipes:client:list'),
  assignClientRecipe: request<[contractId: string, input: AssignRecipeInput], PersonalRecipeRow>(
    'recipes:client:assign',
  ),
  onRecipesChanged: event<CompanyChange & { readonly kind: 'company' | 'client' }>(
    'recipes:changed',
  ),
};
