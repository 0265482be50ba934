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

/** Pass the entry as it was before the typing began. */
export function withQuantity(entry: FoodEntry, quantity: number): FoodEntry {
  const { unit, macros, quantity: before } = entry;
  const food = { basis: entry[WIRE_RAW]?.basis, macros, quantity: before, unit: unit ?? 'g' };
  return { ...entry, quantity, macros: requantified(food, quantity) };
}
