import { isRecord } from '../core/guards';
import { finiteOrNull, roundTo } from '../core/numbers';
import { numbersOf } from './macro-targets';

export const SNAPSHOT_KEYS = ['calories', 'protein_g', 'carbs_g', 'fat_g', 'fiber_g'] as const;
export type SnapshotKey = (typeof SNAPSHOT_KEYS)[number];

/** The nutrients of one quantity of a food. */
export type MacroSnapshot = { readonly [Key in SnapshotKey]?: number | undefined };

const BASIS_KEYS = [...SNAPSHOT_KEYS, 'serving_size_g', 'serving_size_ml'] as const;
type BasisKey = (typeof BASIS_KEYS)[number];

/** The nutrients of 100 g or 100 ml of a food. */
export type FoodBasis = { readonly [Key in BasisKey]?: number | null | undefined };

/** That of a product, or the one with which a food was stored. */
export const basisOf = (
  food: { readonly [Key in BasisKey | 'energy_kcal']?: unknown },
): FoodBasis =>
  numbersOf(BASIS_KEYS, (key) =>
    finiteOrNull(key === 'calories' ? (food.energy_kcal ?? food.calories) : food[key]),
  );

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

interface StoredFood {
  readonly basis?: unknown;
  readonly macros: MacroSnapshot;
  readonly quantity: unknown;
  readonly unit: string;
}

/** Units of other apps, such as pieces, would be computed as grams. */
export const BASIS_UNITS: readonly string[] = ['g', 'ml', 'serving'];

/**
 * The nutrients of a food in another quantity, with the basis to store beside them. A food without
 * one gets it from its figures as they are: those of a spoonful are too coarse to scale up again.
 */
export function requantified({ macros, unit, ...food }: StoredFood, quantity: number) {
  const before = finiteOrNull(food.quantity) ?? 0;
  const per100 = (key: SnapshotKey) => roundTo((Number(macros[key]) * 100) / before, 3);
  const own = before > 0 && numbersOf(SNAPSHOT_KEYS, per100);
  const basis = isRecord(food.basis) ? basisOf(food.basis) : own;
  if (!basis || !BASIS_UNITS.includes(unit) || !amountForBasis(basis, 1, unit))
    return { ...rescaleSnapshot(macros, before, quantity), basis: food.basis };
  const scaled = snapshotFromBasis(basis, quantity, unit);
  const stated = numbersOf(SNAPSHOT_KEYS, (key) => macros[key] !== undefined && scaled[key]);
  return { ...stated, basis: food.basis ?? basis };
}
