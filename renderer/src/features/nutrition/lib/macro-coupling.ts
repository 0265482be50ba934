/** Calories follow the macros until somebody types them. */

import { isOneOf } from '@shared/core/guards';
import { roundTo } from '@shared/core/numbers';
import {
  caloriesFromMacros,
  ENERGY_MACROS,
  type EnergyMacro,
  MACRO_CONSISTENCY_TOLERANCE_KCAL,
} from '@shared/nutrition/macro-energy';
import { type MacroTargetKey, numbersOf } from '@shared/nutrition/macro-targets';

export type CoupledMacros = { readonly [Key in 'calories' | EnergyMacro]?: number | undefined };

export const computedCaloriesOf = (macros: CoupledMacros) => Math.round(caloriesFromMacros(macros));

/**
 * A macro of 0 counts as entered; only undefined counts as absent.
 */
export const hasMacros = (macros: CoupledMacros) =>
  ENERGY_MACROS.some((key) => macros[key] !== undefined);

export const showsConsistency = (macros: CoupledMacros) =>
  macros.calories !== undefined && hasMacros(macros);

/**
 * Absent calories count as 0 here, so callers that care check `showsConsistency` first.
 */
export const isConsistent = (macros: CoupledMacros) =>
  Math.abs((macros.calories ?? 0) - computedCaloriesOf(macros)) <= MACRO_CONSISTENCY_TOLERANCE_KCAL;

/**
 * Worked out from the numbers alone: typed calories within the tolerance pass for computed ones.
 */
export const isCaloriesTypedByHand = (macros: CoupledMacros) =>
  showsConsistency(macros) && !isConsistent(macros);

export function applyMacroEdit<Macros extends CoupledMacros>(
  macros: Macros,
  key: MacroTargetKey,
  value: number | undefined,
  caloriesManual: boolean,
): { macros: Macros; caloriesManual: boolean } {
  const next = { ...macros, [key]: value };
  // Clearing the calories lets them follow the macros again, but they stay empty until the next
  // edit of an energy macro.
  if (key === 'calories') return { macros: next, caloriesManual: value !== undefined };
  if (caloriesManual || !isOneOf(ENERGY_MACROS, key)) return { macros: next, caloriesManual };
  // Clearing the last macro clears the calories too, instead of leaving 0.
  const calories = hasMacros(next) ? computedCaloriesOf(next) : undefined;
  return { macros: { ...next, calories }, caloriesManual };
}

export const adoptComputedCalories = <Macros extends CoupledMacros>(macros: Macros): Macros => ({
  ...macros,
  calories: computedCaloriesOf(macros),
});

/** Keeps the split. Macros of 0 g have none, and stay as they are. */
export function scaleMacrosToEnteredCalories<Macros extends CoupledMacros>(macros: Macros): Macros {
  const computed = caloriesFromMacros(macros);
  if (computed === 0 || macros.calories === undefined) return macros;
  // With 400 kcal computed and 500 entered the factor is 1.25, so 40 g becomes 50 g. The unrounded
  // sum is used to keep the ratio exact.
  const factor = macros.calories / computed;
  const scaled = numbersOf(ENERGY_MACROS, (key) => {
    const grams = macros[key];
    // An absent macro stays absent. Rounding to one decimal can leave the computed calories
    // slightly off the entered ones.
    return grams === undefined ? undefined : roundTo(grams * factor, 1);
  });
  return { ...macros, ...scaled };
}
