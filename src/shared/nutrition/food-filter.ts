import type { FoodProduct } from './food-product';

export const FOOD_VERIFICATION_FILTER_VALUES = ['verified', 'all', 'unverified'] as const;
export type FoodVerificationFilter = (typeof FOOD_VERIFICATION_FILTER_VALUES)[number];

type Verifiable = Pick<FoodProduct, 'verified'>;

export const defaultVerificationFilter = (showUnverifiedFoods: boolean): FoodVerificationFilter =>
  showUnverifiedFoods ? 'all' : 'verified';

export const matchesVerificationFilter = (row: Verifiable, bucket: FoodVerificationFilter) =>
  bucket === 'all' || (row.verified === true) === (bucket === 'verified');

/** Keeps the server's order, which ranks by signals that only the server has. */
export const visibleResults = <Row extends Verifiable>(
  rows: readonly Row[],
  bucket: FoodVerificationFilter,
): Row[] => rows.filter((row) => matchesVerificationFilter(row, bucket));

/** Search reports mark these, to keep barcode digits out of the server's list of top queries. */
export const looksLikeBarcode = (query: string): boolean => /^\d{8,14}$/.test(query.trim());
