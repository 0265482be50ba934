import type { UnknownRecord } from '../core/guards';
import { finiteOrNull } from '../core/numbers';
import { numbersOf, TARGET_WIRE_KEYS } from './macro-targets';

export const KCAL_PER_GRAM = { protein_g: 4, carbs_g: 4, fat_g: 9 } as const;

export const ENERGY_MACROS = ['protein_g', 'carbs_g', 'fat_g'] as const;
export type EnergyMacro = (typeof ENERGY_MACROS)[number];

/** How far a calorie target may be from what its macros add up to. */
export const MACRO_CONSISTENCY_TOLERANCE_KCAL = 50;

export const caloriesFromMacros = (grams: { readonly [Key in EnergyMacro]?: number | undefined }) =>
  ENERGY_MACROS.reduce((total, key) => total + KCAL_PER_GRAM[key] * (grams[key] ?? 0), 0);

/** Of a meal, or of a day as it is stored; null for what has no macros. */
function storedMacroCalories(item: UnknownRecord): number | null {
  const grams = numbersOf(ENERGY_MACROS, (key) =>
    finiteOrNull(item[key] ?? item[TARGET_WIRE_KEYS[key]]),
  );
  return Object.keys(grams).length > 0 ? Math.round(caloriesFromMacros(grams)) : null;
}

/**
 * Calories that follow the macros in two versions follow them in what was joined of both: nobody
 * has typed either figure, and neither fits the macros of the other.
 */
export function joinedCalories(joined: UnknownRecord, versions: readonly UnknownRecord[]) {
  const calories = storedMacroCalories(joined);
  const areComputed = versions.every((each) => each.calories === storedMacroCalories(each));
  return calories !== null && areComputed ? { calories } : {};
}
