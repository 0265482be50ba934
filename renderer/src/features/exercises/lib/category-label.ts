/*
 * Translates a category; without a translation, `warm_up` reads "warm up".
 */
import type { TFunction } from 'i18next';

export const categoryLabel = (t: TFunction, category: string): string =>
  t(`workouts.taxonomy.category.${category}`, { defaultValue: category.replaceAll('_', ' ') });
