/** How each nutrient is labelled and counted. */
export const NUTRIENTS = {
  calories: { label: 'nutrition.calories', unit: 'kcal' },
  protein_g: { label: 'nutrition.protein', unit: 'g' },
  carbs_g: { label: 'nutrition.carbs', unit: 'g' },
  fat_g: { label: 'nutrition.fat', unit: 'g' },
  fiber_g: { label: 'nutrition.fiber', unit: 'g' },
  sugar_g: { label: 'nutrition.sugar', unit: 'g' },
  water_l: { label: 'nutrition.water', unit: 'l' },
  salt_g: { label: 'nutrition.salt', unit: 'g' },
} as const;

/**
 * These keys also exist in `NUTRIENTS`, so the full label and unit can be looked up there. The
 * letters are fixed text and not translation keys, the same in each language.
 */
export const MACRO_LETTERS = [
  ['protein_g', 'P'],
  ['carbs_g', 'C'],
  ['fat_g', 'F'],
] as const;
