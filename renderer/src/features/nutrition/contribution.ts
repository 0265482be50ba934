/*
 * Registers the nutrition feature's pages, sidebar and panels, each loaded on demand.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

/**
 * Shared by the template and plan tabs, which are two exports of one module.
 */
const editor = () => import('./pages/nutrition-template-editor-page');

/**
 * The second argument names the module's export, so renaming a component means changing it here.
 * The page keys are looked up elsewhere too: a plan's row opens its tab with the type
 * 'nutrition-plan'.
 */
export const contribution: Contribution = {
  pages: {
    'nutrition-template-list': lazy(
      () => import('./pages/nutrition-template-list-page'),
      'NutritionTemplateListPage',
    ),
    'nutrition-template': lazy(editor, 'NutritionTemplateTab'),
    'nutrition-plan': lazy(editor, 'NutritionPlanTab'),
    'food-database': lazy(() => import('./pages/food-database-page'), 'FoodDatabasePage'),
  },
  sidebars: { nutrition: lazy(() => import('./components/nutrition-sidebar'), 'NutritionSidebar') },
  panels: {
    nutritionPlan: lazy(
      () => import('./panels/client-nutrition-plan-panel'),
      'ClientNutritionPlanPanelWrapper',
    ),
    nutritionDiary: lazy(
      () => import('./panels/client-nutrition-diary-panel'),
      'ClientNutritionDiaryPanelWrapper',
    ),
    mealSchedule: lazy(
      () => import('./panels/client-meal-schedule-panel'),
      'ClientMealSchedulePanelWrapper',
    ),
  },
};
