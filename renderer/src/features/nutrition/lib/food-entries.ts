/*
 * Makes a meal's food entry from a picked product and recomputes its macros when the quantity
 * changes. The basis of the calculation travels with the entry under `WIRE_RAW`, so a new quantity
 * needs no look at the catalogue.
 */
import { WIRE_RAW } from '@shared/core/wire-raw';
import type { FoodProduct } from '@shared/nutrition/food-product';
import { basisOf, requantified, snapshotFromBasis } from '@shared/nutrition/food-snapshot';
import type { FoodUnit } from './food-portions';
import type { FoodEntry } from './meal-slots';

/** A snapshot: later changes of the catalogue don't reach it. */
export function entryFromPick(row: FoodProduct, quantity: number, unit: FoodUnit) {
  const basis = basisOf(row);
  return {
    [WIRE_RAW]: { basis },
    id: crypto.randomUUID(),
    foodId: row.id,
    source: row.source,
    barcode: row.barcode ?? undefined,
    name: row.name,
    brand: row.brand ?? undefined,
    quantity,
    unit,
    macros: snapshotFromBasis(basis, quantity, unit),
  } satisfies FoodEntry;
}

export type PickedFood = ReturnType<typeof entryFromPick>;

/** What changes with the quantity. Pass the food as it was before the typing began. */
export function inQuantity(
  { [WIRE_RAW]: raw, macros: present, unit }: Pick<FoodEntry, typeof WIRE_RAW | 'macros' | 'unit'>,
  before: number | undefined,
  quantity: number,
) {
  // An entry may have no basis; its present macros and former quantity are passed along too.
  const food = { basis: raw?.basis, macros: present, quantity: before, unit: unit ?? '' };
  const { basis, ...macros } = requantified(food, quantity);
  // Stores the returned basis for the next change and keeps the other raw keys.
  return { [WIRE_RAW]: { ...raw, basis }, quantity, macros };
}

export const withQuantity = (entry: FoodEntry, quantity: number): FoodEntry => ({
  ...entry,
  ...inQuantity(entry, entry.quantity, quantity),
});
