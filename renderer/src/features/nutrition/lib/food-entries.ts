import { isRecord } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { WIRE_RAW } from '@shared/core/wire-raw';
import type { FoodProduct } from '@shared/nutrition/food-product';
import {
  amountForBasis,
  type FoodBasis,
  rescaleSnapshot,
  SNAPSHOT_KEYS,
  snapshotFromBasis,
} from '@shared/nutrition/food-snapshot';
import { numbersOf } from '@shared/nutrition/macro-targets';
import type { FoodUnit } from './food-portions';
import type { FoodEntry } from './meal-slots';

const BASIS_KEYS = [...SNAPSHOT_KEYS, 'serving_size_g', 'serving_size_ml'] as const;
const UNITS_OF_A_BASIS = ['g', 'ml', 'serving'];

export const basisOf = (row: FoodProduct): FoodBasis =>
  numbersOf(BASIS_KEYS, (key) => finiteOrNull(key === 'calories' ? row.energy_kcal : row[key]));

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

/** Without a basis each call rounds: pass the entry as it was before the typing began. */
export function withQuantity(entry: FoodEntry, quantity: number): FoodEntry {
  const stored = entry[WIRE_RAW]?.basis;
  const basis = isRecord(stored) && numbersOf(BASIS_KEYS, (key) => finiteOrNull(stored[key]));
  const unit = entry.unit ?? 'g';
  const macros =
    basis && UNITS_OF_A_BASIS.includes(unit) && amountForBasis(basis, 1, unit) > 0
      ? snapshotFromBasis(basis, quantity, unit)
      : rescaleSnapshot(entry.macros, entry.quantity ?? 0, quantity);
  return { ...entry, quantity, macros };
}
