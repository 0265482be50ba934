/** Meals and their foods: read from any shape that was ever stored, written in the current one. */
import {
  asArray,
  asRecord,
  isRecord,
  isText,
  textOrNull,
  type UnknownRecord,
} from '@shared/core/guards';
import { withMadeUpIds } from '@shared/core/made-up-ids';
import { finiteOrNull, sum } from '@shared/core/numbers';
import { overlayOnWireRaw, WIRE_RAW, type WireRawCarrier } from '@shared/core/wire-raw';
import { type MacroSnapshot, roundNutrient, SNAPSHOT_KEYS } from '@shared/nutrition/food-snapshot';
import { numbersOf } from '@shared/nutrition/macro-targets';

/** A stored null stays null, so that an untouched food is written as it was read. */
type OptionalText = string | null | undefined;

export interface FoodEntry extends WireRawCarrier {
  readonly id: string;
  readonly foodId?: OptionalText;
  readonly source?: OptionalText;
  readonly barcode?: OptionalText;
  readonly name: string;
  readonly brand?: OptionalText;
  readonly quantity?: number | undefined;
  readonly unit?: OptionalText;
  readonly macros: MacroSnapshot;
}

export interface MealSlot extends WireRawCarrier {
  /** Never changes: diary entries point at it. */
  readonly id: string;
  readonly name: string;
  readonly time?: string | undefined;
  readonly macros: MacroSnapshot;
  /** Absent leaves the stored foods as they are; an empty list removes them. */
  readonly foods?: readonly FoodEntry[] | undefined;
}

/** Applied to the meals as they are when it arrives, so that a late pick undoes nothing. */
export type MealsChange = (meals: readonly MealSlot[]) => readonly MealSlot[];

const optionalText = (value: unknown): OptionalText =>
  isText(value) || value === null ? value : undefined;

/** What meals and foods have in common. Flat values win over the older nested `macros`. */
const readItem = (wire: UnknownRecord) => ({
  [WIRE_RAW]: wire,
  id: textOrNull(wire.id) ?? crypto.randomUUID(),
  name: textOrNull(wire.name) ?? '',
  macros: numbersOf(SNAPSHOT_KEYS, (key) => finiteOrNull(wire[key] ?? asRecord(wire.macros)[key])),
});

/** Names every key, so that a cleared value is removed from the stored object. */
const writeMacros = (macros: MacroSnapshot, convert = (value: number) => value): UnknownRecord =>
  Object.fromEntries(
    SNAPSHOT_KEYS.map((key) => {
      const value = finiteOrNull(macros[key]);
      return [key, value === null ? undefined : convert(value)];
    }),
  );

export const wireFoodToEntry = (wire: UnknownRecord): FoodEntry => ({
  ...readItem(wire),
  foodId: optionalText('food_id' in wire ? wire.food_id : wire.foodId),
  source: optionalText(wire.source),
  barcode: optionalText(wire.barcode),
  brand: optionalText(wire.brand),
  quantity: finiteOrNull(wire.quantity ?? wire.portion) ?? undefined,
  unit: optionalText(wire.unit ?? wire.portionUnit),
});

export function entryToWireFood(entry: FoodEntry): UnknownRecord {
  const { id, foodId, source, barcode, name, brand, quantity, unit, macros } = entry;
  return overlayOnWireRaw(
    entry,
    { id, food_id: foodId, source, barcode, name, brand, quantity, unit, ...writeMacros(macros) },
    ['foodId', 'portion', 'portionUnit', 'macros'],
  );
}

/** Without an id, a meal gets a new one at every call: a list of them is read by the next function. */
export const wireMealToSlot = (wire: UnknownRecord): MealSlot => ({
  ...readItem(wire),
  time: textOrNull(wire.time) ?? undefined,
  foods: Array.isArray(wire.foods) ? wire.foods.filter(isRecord).map(wireFoodToEntry) : undefined,
});

export const wireMealsToSlots = (meals: unknown): MealSlot[] =>
  withMadeUpIds(asArray(meals).filter(isRecord).map(wireMealToSlot)).map((meal) => ({
    ...meal,
    foods: meal.foods && withMadeUpIds(meal.foods, meal.id),
  }));

export function slotToWireMeal(slot: MealSlot): UnknownRecord {
  const { id, name, time, macros, foods } = slot;
  const typed = {
    id,
    name,
    time: time || undefined,
    ...writeMacros(macros, Math.round),
    ...(foods && { foods: foods.length > 0 ? foods.map(entryToWireFood) : undefined }),
  };
  return overlayOnWireRaw(slot, typed, ['macros']);
}

/** A nutrient that no food states stays absent. */
export const sumFoodMacros = (foods: readonly FoodEntry[] = []): MacroSnapshot =>
  numbersOf(SNAPSHOT_KEYS, (key) => {
    const values = foods.flatMap(({ macros }) => macros[key] ?? []);
    return values.length > 0 ? roundNutrient(key, sum(values)) : null;
  });
