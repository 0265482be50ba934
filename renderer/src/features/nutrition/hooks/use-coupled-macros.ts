import type { MacroTargetKey } from '@shared/nutrition/macro-targets';
import { useRef } from 'react';
import {
  adoptComputedCalories,
  applyMacroEdit,
  type CoupledMacros,
  hasMacros,
  isCaloriesTypedByHand,
  scaleMacrosToEnteredCalories,
} from '../lib/macro-coupling';

/** Edits targets whose calories follow the macros, unless they were typed. */
export function useCoupledMacros<Macros extends CoupledMacros>(
  macros: Macros,
  onChange: (macros: Macros) => void,
) {
  // The figure rather than a flag: calories that arrive from elsewhere weren't typed here.
  const typedCalories = useRef<number>(undefined);

  function commit(next: Macros, caloriesManual: boolean): void {
    typedCalories.current = caloriesManual ? next.calories : undefined;
    onChange(next);
  }

  return {
    set(key: MacroTargetKey, value: number | undefined): void {
      const { calories } = macros;
      // Calories without macros can't have been computed from any.
      const wasTyped =
        calories !== undefined && (calories === typedCalories.current || !hasMacros(macros));
      const next = applyMacroEdit(macros, key, value, wasTyped || isCaloriesTypedByHand(macros));
      commit(next.macros, next.caloriesManual);
    },
    adopt: () => commit(adoptComputedCalories(macros), false),
    scale: () => commit(scaleMacrosToEnteredCalories(macros), true),
  };
}
