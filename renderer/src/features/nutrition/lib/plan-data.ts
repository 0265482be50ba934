import type { UnknownRecord } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { overlayOnWireRaw } from '@shared/core/wire-raw';
import { type MacroTargets, TARGET_WIRE_KEYS } from '@shared/nutrition/macro-targets';
import { findPlanDay, type PlanDate } from '@shared/nutrition/plan-data';
import { type MealSlot, slotToWireMeal, wireMealsToSlots } from './meal-slots';

export const resolveDayMeals = (data: unknown, date?: PlanDate, startDate?: PlanDate): MealSlot[] =>
  wireMealsToSlots(findPlanDay(jsonRecord(data), date, startDate)?.meals);

/** Never carried over from earlier data: a leftover `macros` or `days` would hide the edit. */
export const MODELLED_ROOT_KEYS: ReadonlySet<string> = new Set([
  ...Object.values(TARGET_WIRE_KEYS),
  ...['type', 'micronutrients', 'meals', 'notes', 'overrides', 'days', 'macros', 'daily_goals'],
]);

export const unmodelledRootKeys = (previous: unknown): UnknownRecord =>
  Object.fromEntries(
    Object.entries(jsonRecord(previous)).filter(([key]) => !MODELLED_ROOT_KEYS.has(key)),
  );

/**
 * The targets under their stored keys; an undefined one is to be removed. `fallback` supplies the
 * extended targets that aren't set. Those are never written as zero, which the clients' apps
 * would take for a real target.
 */
export function macrosToWireDay(macros: MacroTargets, fallback: UnknownRecord = {}): UnknownRecord {
  const aboveZero = (value: number | undefined) => (value && value > 0 ? value : undefined);
  const micronutrients = (macros.micronutrients ?? [])
    .map(({ name, amount, unit }) => overlayOnWireRaw({}, { name: name.trim(), amount, unit }))
    .filter(({ name }) => name !== '');
  return {
    calories: macros.calories,
    protein: macros.protein_g,
    carbs: macros.carbs_g,
    fat: macros.fat_g,
    fiber: aboveZero(macros.fiber_g) ?? fallback.fiber,
    sugar: aboveZero(macros.sugar_g) ?? fallback.sugar,
    water: aboveZero(macros.water_l) ?? fallback.water,
    salt: aboveZero(macros.salt_g) ?? fallback.salt,
    micronutrients: micronutrients.length > 0 ? micronutrients : fallback.micronutrients,
  };
}

export interface SingleDayPlanInput {
  readonly macros: MacroTargets;
  readonly meals: readonly MealSlot[];
  readonly notes?: string | undefined;
  /** The data that is being replaced. */
  readonly previous?: unknown;
  /** The caller showed fibre, sugar, water, salt and micronutrients, so an empty one clears it. */
  readonly extendedEdited?: boolean;
}

/** Plain JSON for a plan with the same targets every day. Drops the days of any other kind. */
export function buildSingleDayPlanData(input: SingleDayPlanInput): UnknownRecord {
  const { macros, meals, notes, previous, extendedEdited = false } = input;
  const data = {
    ...unmodelledRootKeys(previous),
    type: 'single-day',
    ...macrosToWireDay(macros, extendedEdited ? {} : jsonRecord(previous)),
    meals: meals.map(slotToWireMeal),
    notes,
  };
  return overlayOnWireRaw({}, data);
}
