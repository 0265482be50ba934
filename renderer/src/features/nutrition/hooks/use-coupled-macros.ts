import { isOneOf } from '@shared/core/guards';
import { ENERGY_MACROS } from '@shared/nutrition/macro-energy';
import type { MacroTargetKey } from '@shared/nutrition/macro-targets';
import { useRef } from 'react';
import {
  adoptComputedCalories,
  applyMacroEdit,
  type CoupledMacros,
  computedCaloriesOf,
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
  const given = useRef<Macros>(undefined);

  function commit(next: Macros, caloriesManual: boolean): void {
    typedCalories.current = caloriesManual ? next.calories : undefined;
    onChange(next);
  }

  /** Calories needn't be quite what their macros add up to, and come back with these. */
  function withGivenCalories(next: Macros): Macros {
    if (macros.calories !== computedCaloriesOf(macros)) given.current = macros;
    const isBack = ENERGY_MACROS.every((key) => next[key] === given.current?.[key]);
    return { ...next, calories: (isBack && given.current?.calories) || next.calories };
  }

  return {
    set(key: MacroTargetKey, value: number | undefined): void {
      const { calories } = macros;
      // Calories without macros can't have been computed from any.
      const wasTyped =
        calories !== undefined && (calories === typedCalories.current || !hasMacros(macros));
      const isTyped = wasTyped || isCaloriesTypedByHand(macros);
      const next = applyMacroEdit(macros, key, value, isTyped);
      const follows = !isTyped && isOneOf(ENERGY_MACROS, key);
      commit(follows ? withGivenCalories(next.macros) : next.macros, next.caloriesManual);
    },
    adopt: () => commit(adoptComputedCalories(macros), false),
    scale: () => commit(scaleMacrosToEnteredCalories(macros), true),
  };
}
