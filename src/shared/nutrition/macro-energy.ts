export const KCAL_PER_GRAM = { protein_g: 4, carbs_g: 4, fat_g: 9 } as const;

export const ENERGY_MACROS = ['protein_g', 'carbs_g', 'fat_g'] as const;
export type EnergyMacro = (typeof ENERGY_MACROS)[number];

/** How far a calorie target may be from what its macros add up to. */
export const MACRO_CONSISTENCY_TOLERANCE_KCAL = 50;

export const caloriesFromMacros = (grams: { readonly [Key in EnergyMacro]?: number | undefined }) =>
  ENERGY_MACROS.reduce((total, key) => total + KCAL_PER_GRAM[key] * (grams[key] ?? 0), 0);

/** `percents` are the shares of the calories. */
export function gramsOfCalories(
  calories: number,
  percents: Readonly<Record<EnergyMacro, number>>,
): Readonly<Record<EnergyMacro, number>> {
  const grams = (key: EnergyMacro) =>
    Math.round((calories * percents[key]) / 100 / KCAL_PER_GRAM[key]);
  return { protein_g: grams('protein_g'), carbs_g: grams('carbs_g'), fat_g: grams('fat_g') };
}
