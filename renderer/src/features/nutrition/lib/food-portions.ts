/*
 * Chooses the amount, unit and label with which a food is first offered. A product's own portion
 * comes first, then its packaging, then its serving size, and 100 g when it has none of these.
 */
import { isFiniteNumber, isText } from '@shared/core/guards';
import { roundTo } from '@shared/core/numbers';
import type { FoodPortion, FoodProduct } from '@shared/nutrition/food-product';

export type FoodUnit = FoodPortion['unit'];

type Portioned = Pick<
  FoodProduct,
  'portions' | 'packaging_size' | 'serving_size_g' | 'serving_size_ml' | 'micronutrients'
>;

/**
 * Each factor converts to grams or millilitres: 0.5 l is 500 ml.
 */
const PACKAGING_UNITS = new Map<string, readonly [FoodUnit, factor: number]>([
  ['g', ['g', 1]],
  ['kg', ['g', 1000]],
  ['ml', ['ml', 1]],
  ['cl', ['ml', 10]],
  ['dl', ['ml', 100]],
  ['l', ['ml', 1000]],
]);

/** Offered for every food, after its own portions. */
export const PORTION_PRESETS = [
  { unit: 'g', amount: 5, label: 'teaspoon' },
  { unit: 'g', amount: 15, label: 'tablespoon' },
  { unit: 'g', amount: 30, label: 'handful' },
  { unit: 'g', amount: 100, label: null },
  { unit: 'ml', amount: 100, label: null },
  { unit: 'ml', amount: 200, label: 'glass' },
] as const;

export const defaultPortionFromList = (portions: readonly FoodPortion[] | null | undefined) =>
  portions?.find(({ is_default }) => is_default) ?? portions?.[0] ?? null;

/**
 * Only the default portion is looked at. If its amount is missing, zero or negative, the packaging
 * is next, not another portion.
 */
function usablePortion({ portions }: Portioned): FoodPortion | null {
  const portion = defaultPortionFromList(portions);
  return portion && isFiniteNumber(portion.amount) && portion.amount > 0 ? portion : null;
}

const packagingUnit = ({ packaging_size }: Portioned) =>
  PACKAGING_UNITS.get(packaging_size?.unit?.trim().toLowerCase() ?? '');

export function productDefaultPortion(row: Portioned): number {
  const { value = 0, multiplier } = row.packaging_size ?? {};
  // A pack of 6 × 0.33 l gives 1980. An unknown unit counts with factor 1, and a size of 0 falls
  // through to the serving size.
  const packed = roundTo(value * (multiplier ?? 1) * (packagingUnit(row)?.[1] ?? 1), 2);
  return usablePortion(row)?.amount || packed || row.serving_size_g || row.serving_size_ml || 100;
}

export function productPortionUnit(row: Portioned): FoodUnit {
  const isLiquid = row.serving_size_ml || row.micronutrients?.label_unit === 'ml';
  // Asks the portion and then the packaging, as the amount above does; change the order in both,
  // or amount and unit may come from different places.
  return usablePortion(row)?.unit ?? packagingUnit(row)?.[0] ?? (isLiquid ? 'ml' : 'g');
}

export function portionLabel(
  portion: { readonly j_label_i18n?: Readonly<Record<string, unknown>> | null } | null | undefined,
  language = 'en',
): string | null {
  const labels = portion?.j_label_i18n ?? {};
  // For `de-AT` this tries `de_AT`, `de` and `en`, then whatever other label isn't blank.
  const tags = [language.replaceAll('-', '_'), language.split('-')[0] ?? '', 'en'];
  return (
    [...tags.map((tag) => labels[tag]), ...Object.values(labels)]
      .filter(isText)
      .find((label) => label.trim()) ?? null
  );
}
