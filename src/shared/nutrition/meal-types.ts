/** In the order in which the meals of a day are shown. */
export const MEAL_TYPES = ['breakfast', 'lunch', 'dinner', 'snack', 'other'] as const;
export type MealType = (typeof MEAL_TYPES)[number];

/** Older rows are capitalised, or hold a free name or the meal's position. */
export function normalizeMealType(value: string | number | null | undefined): MealType {
  const stored = String(value ?? '').toLowerCase();
  return MEAL_TYPES.find((type, i) => stored === type || stored === String(i)) ?? 'other';
}
