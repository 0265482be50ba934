/** In the order in which the meals of a day are shown. */
export const MEAL_TYPES = ['breakfast', 'lunch', 'dinner', 'snack', 'other'] as const;
export type MealType = (typeof MEAL_TYPES)[number];

/** Older rows are capitalised, or hold a free name. */
export const normalizeMealType = (value: string | null | undefined): MealType =>
  MEAL_TYPES.find((type) => type === value?.toLowerCase()) ?? 'other';
