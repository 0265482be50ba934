/*
 * Maps each recipe route to a page whose module is fetched by dynamic import on demand.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  pages: {
    recipes: lazy(() => import('./pages/recipe-list-page'), 'RecipeListPage'),
    recipe: lazy(() => import('./pages/recipe-editor-page'), 'RecipeEditorPage'),
  },
};
