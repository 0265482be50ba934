import { finiteOrNull, roundTo } from '../core/numbers';
import { numbersOf } from './macro-targets';

export const SNAPSHOT_KEYS = ['calories', 'protein_g', 'carbs_g', 'fat_g', 'fiber_g'] as const;
export type SnapshotKey = (typeof SNAPSHOT_KEYS)[number];

/** The nutrients of one quantity of a food. */
export type MacroSnapshot = { readonly [Key in SnapshotKey]?: number | undefined };

/** The nutrients of 100 g or 100 ml of a food. */
export type FoodBasis = {
  readonly [Key in SnapshotKey | 'serving_size_g' | 'serving_size_ml']?: number | null | undefined;
};

/** Whole calories, grams to one decimal. */
export const roundNutrient = (key: SnapshotKey, value: number): number =>
  roundTo(value, key === 'calories' ? 0 : 1);

/** A quantity in the grams or millilitres of its basis; 0 for servings of an unknown size. */
export function amountForBasis(basis: FoodBasis, quantity: number, unit: string): number {
  const amount = finiteOrNull(quantity) ?? 0;
  if (unit !== 'serving') return amount;
  return amount * (finiteOrNull(basis.serving_size_g) || finiteOrNull(basis.serving_size_ml) || 0);
}

export function snapshotFromBasis(
  basis: FoodBasis,
  quantity: number,
  unit: string,
): Readonly<Record<SnapshotKey, number>> {
  const factor = amountForBasis(basis, quantity, unit) / 100;
  const scaled = (key: SnapshotKey) => roundNutrient(key, (finiteOrNull(basis[key]) ?? 0) * factor);
  return {
    calories: scaled('calories'),
    protein_g: scaled('protein_g'),
    carbs_g: scaled('carbs_g'),
    fat_g: scaled('fat_g'),
    fiber_g: scaled('fiber_g'),
  };
}

/** For a food without a basis. Every call rounds, so rescale from the original snapshot. */
export function rescaleSnapshot(
  snapshot: MacroSnapshot,
  fromQuantity: number,
  toQuantity: number,
): MacroSnapshot {
  const factor = toQuantity / fromQuantity;
  if (!(fromQuantity > 0 && Number.isFinite(factor))) return { ...snapshot };
  return numbersOf(SNAPSHOT_KEYS, (key) => {
    const value = finiteOrNull(snapshot[key]);
    return value === null ? null : roundNutrient(key, value * factor);
  });
}
