import type { Words } from '@/i18n/catalogue';

export const words = {
  nutrition: {
    mealType: {
      breakfast: ['Breakfast', 'Frühstück'],
      lunch: ['Lunch', 'Mittagessen'],
      dinner: ['Dinner', 'Abendessen'],
      snack: ['Snack', 'Snack'],
      other: ['Other', 'Sonstiges'],
    },
  },
} satisfies Words;

declare module '@/i18n/catalogue' {
  interface WordFiles {
    mealType: typeof words;
  }
}
