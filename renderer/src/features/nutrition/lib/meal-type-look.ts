/*
 * Gives meal types their icons and text colours; both records are keyed by `MealType`, so a new
 * type fails to compile until each has an entry.
 */
import type { MealType } from '@shared/nutrition/meal-types';
import type { IconName } from '@/styles/icon-names';

export const MEAL_TYPE_ICONS: Readonly<Record<MealType, IconName>> = {
  breakfast: 'sun',
  lunch: 'cutlery',
  dinner: 'moon',
  snack: 'apple',
  other: 'more',
};

export const MEAL_TYPE_COLORS: Readonly<Record<MealType, string>> = {
  breakfast: 'text-warning-ink',
  lunch: 'text-success-ink',
  dinner: 'text-info-ink',
  snack: 'text-foreground-muted',
  other: 'text-foreground-subtle',
};
