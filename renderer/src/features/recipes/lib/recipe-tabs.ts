/*
 * Builds the tab requests for a stored recipe and for a blank one, and tells by the id which of
 * the two a page has to show.
 */
import type { TabRequest } from '@/lib/tabs/tab';

export const NEW_RECIPE_TAB_ID = 'recipe-new';

/**
 * A missing id counts as new too, because newRecipeTab sends empty params.
 */
export const isNewRecipeId = (recipeId: string | undefined) =>
  !recipeId || recipeId === NEW_RECIPE_TAB_ID;

export const recipeTab = ({
  id,
  name,
}: {
  readonly id: string;
  readonly name: string;
}): TabRequest => ({
  id: `recipe-${id}`,
  type: 'recipe',
  params: { recipeId: id },
  title: name,
});

export const newRecipeTab = (title: string): TabRequest => ({
  id: NEW_RECIPE_TAB_ID,
  type: 'recipe',
  params: {},
  title,
});
