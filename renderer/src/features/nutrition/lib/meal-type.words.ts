/*
 * Names the meal types in English and German, with `satisfies` checking the shape without widening
 * it.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  nutrition: {
    mealType: {
      breakfast: ['Breakfast', 'Frühstück'],
      lunch: ['Lunch', 'Mittagessen'],
      dinner: ['Dinner', 'Abendessen'],
      snack: ['Snack', 'Snack'],
      other: ['Other meal', 'Weitere Mahlzeit'],
    },
  },
} satisfies Words;
