import { isMissing, textForm } from './text-form';

/** From here on the order of UTF-16 units and that of code points diverge. */
const BEYOND_SHARED_ORDER = /[\uD800-\uFFFF]/;

/** Texts in the order of their code points, which is the database's own binary order. */
function compareTexts(a: string, b: string): number {
  if (a === b) return 0;
  if (BEYOND_SHARED_ORDER.test(a) && BEYOND_SHARED_ORDER.test(b)) {
    return Buffer.compare(Buffer.from(a), Buffer.from(b));
  }
  return a < b ? -1 : 1;
}

/** A value as a number, or NaN: decimal text counts, lists and objects do not. */
export const numberForm = (value: unknown): number =>
  value === undefined || value instanceof Object ? Number.NaN : Number(value);

export type Relation = 'lt' | 'lte' | 'gt' | 'gte';

const HOLDS: Readonly<Record<Relation, (order: number) => boolean>> = {
  lt: (order) => order < 0,
  lte: (order) => order <= 0,
  gt: (order) => order > 0,
  gte: (order) => order >= 0,
};

/** Whether a row's value satisfies the comparison with a bound. A missing value never does. */
export function relates(value: unknown, relation: Relation, bound: unknown): boolean {
  if (isMissing(value)) return false;
  const order =
    typeof value === 'string' && typeof bound === 'string'
      ? compareTexts(value, bound)
      : numberForm(value) - numberForm(bound);
  return HOLDS[relation](order);
}

/** What the database sorts by when it has extracted the value from a row. */
function sortKey(value: unknown): number | string | null {
  if (isMissing(value)) return null;
  if (typeof value === 'string' || typeof value === 'number') return value;
  return typeof value === 'boolean' ? Number(value) : JSON.stringify(value);
}

function compareKeys(a: number | string, b: number | string): number {
  if (typeof a === 'string') return typeof b === 'string' ? compareTexts(a, b) : 1;
  return typeof b === 'string' ? -1 : a - b;
}

/** Order of the advanced page: numbers before texts, missing values last in both directions. */
export function sortAdvanced<Row>(
  rows: readonly Row[],
  read: (row: Row) => unknown,
  ascending: boolean,
): Row[] {
  const direction = ascending ? 1 : -1;
  return rows
    .map((row) => ({ row, key: sortKey(read(row)) }))
    .sort((a, b) => {
      if (a.key === null || b.key === null) return Number(a.key === null) - Number(b.key === null);
      return direction * compareKeys(a.key, b.key);
    })
    .map(({ row }) => row);
}

const comparable = (value: unknown): string | number =>
  typeof value === 'number' || typeof value === 'boolean' ? Number(value) : textForm(value);

function compareAsRead(a: unknown, b: unknown): number {
  if (typeof a === 'string' && typeof b === 'string') return a.localeCompare(b);
  const [left, right] = [comparable(a), comparable(b)];
  if (left < right) return -1;
  return left > right ? 1 : 0;
}

/** Order of the basic page: as people read it, missing values last ascending, first descending. */
export function sortBasic<Row>(
  rows: readonly Row[],
  read: (row: Row) => unknown,
  descending: boolean,
): Row[] {
  const direction = descending ? -1 : 1;
  return rows
    .map((row) => ({ row, value: read(row) }))
    .sort((a, b) => {
      const [noA, noB] = [isMissing(a.value), isMissing(b.value)];
      const order = noA || noB ? Number(noA) - Number(noB) : compareAsRead(a.value, b.value);
      return direction * order;
    })
    .map(({ row }) => row);
}
