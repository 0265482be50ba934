/*
 * Works out the credit line to show for a food. Foods entered by users get none; for the others,
 * the row's own attribution wins over the built-in one for its source.
 */
import type { FoodProduct } from '@shared/nutrition/food-product';

interface Attribution {
  readonly name: string;
  readonly license?: string;
}

type Sourced = Partial<Pick<FoodProduct, 'source' | 'source_attribution'>>;

const OWN_SOURCES = ['user', 'custom', 'manual'];

/** Most rows arrive without a record, and the open databases require their credit all the same. */
const BUILT_IN_CREDITS = new Map<string, Attribution>([
  ['openfoodfacts', { name: 'Open Food Facts', license: 'ODbL 1.0' }],
  ['usda', { name: 'USDA FoodData Central', license: 'Public Domain' }],
  ['rewe', { name: 'REWE' }],
]);

/**
 * Lower-cased, so that case doesn't matter in either lookup. A row without a source counts as
 * external.
 */
const sourceOf = ({ source }: Sourced) => source?.toLowerCase() ?? '';

export const isExternalSource = (row: Sourced): boolean => !OWN_SOURCES.includes(sourceOf(row));

export function effectiveSourceAttribution(row: Sourced): Attribution | null {
  if (!isExternalSource(row)) return null;
  // A record without a name is passed over for the built-in credit.
  return row.source_attribution?.name
    ? row.source_attribution
    : (BUILT_IN_CREDITS.get(sourceOf(row)) ?? null);
}

export function foodAttributionLine(row: Sourced): string | null {
  const credit = effectiveSourceAttribution(row);
  // Gives "Open Food Facts · ODbL 1.0", or the name alone when there is no license.
  return credit && [credit.name, credit.license].filter(Boolean).join(' · ');
}
