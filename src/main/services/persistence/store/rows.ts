import { textOrNull } from '@shared/core/guards';
import { TABLES, tableConfigs, tableNames } from '@shared/sdk/schema/tables';

/** A row of the mirror as the server or the local writer gave it, with snake_case fields. */
export type MirrorRow = Record<string, unknown>;

/** A row with the values that the upsert binds for it. */
export interface StorageRow {
  readonly row: MirrorRow;
  readonly id: string;
  readonly data: string;
  readonly updatedAt: string | null;
  readonly deletedAt: string | null;
}

const ownKeys: ReadonlyMap<string, string> = new Map(
  tableConfigs.flatMap(({ table, primaryKey }) =>
    primaryKey === 'id' ? [] : [[table as string, primaryKey] as const],
  ),
);

const hiddenColumns: ReadonlyMap<string, readonly string[]> = new Map(
  tableNames.flatMap((table) => {
    const { hidden } = TABLES[table];
    return hidden ? [[table, hidden.split(/\s+/)] as const] : [];
  }),
);

/** The key under which a row is stored, or null when the row has none. */
export function rowKeyFor(table: string, row: MirrorRow): string | null {
  const value = row[ownKeys.get(table) ?? 'id'];
  return typeof value === 'number' && Number.isFinite(value) ? String(value) : textOrNull(value);
}

/** The row without columns that no role may read: what nobody may see has no place here. */
export function withoutHiddenColumns(table: string, row: MirrorRow): MirrorRow {
  const hidden = hiddenColumns.get(table);
  if (!hidden?.some((column) => column in row)) return row;
  return Object.fromEntries(Object.entries(row).filter(([column]) => !hidden.includes(column)));
}

/** The text that the store keeps of a row; equal texts mean an unchanged row. */
export const fingerprintRow = (row: MirrorRow): string => JSON.stringify(row);

export function parseRow(text: string): MirrorRow {
  try {
    return JSON.parse(text);
  } catch {
    // The parser's own message quotes the row, and messages reach the log.
    throw new Error('Stored row is not valid JSON');
  }
}

/** SQLite rejects JSON over 1,000 levels deep; the rest is room for the outbox to wrap a row. */
const MAX_JSON_DEPTH = 950;

export function isNestedTooDeeply(value: unknown, depth = 0): boolean {
  if (typeof value !== 'object' || value === null) return false;
  if (depth >= MAX_JSON_DEPTH) return true;
  return Object.values(value).some((child) => isNestedTooDeeply(child, depth + 1));
}

export function buildStorageRow(table: string, given: MirrorRow): StorageRow | null {
  const row = withoutHiddenColumns(table, given);
  const id = rowKeyFor(table, row);
  if (id === null) return null;
  return {
    row,
    id,
    data: fingerprintRow(row),
    updatedAt: textOrNull(row.updated_at),
    deletedAt: textOrNull(row.deleted_at),
  };
}

const NANOSECONDS = 1_000_000_000n;
const FRACTION = /\.(\d+)(?:Z|[+-]\d{2}:\d{2})$/;

function instantStamp(value: unknown): bigint {
  const text = textOrNull(value);
  const milliseconds = text === null ? Number.NaN : Date.parse(text);
  if (text === null || Number.isNaN(milliseconds)) return 0n;
  const fraction = FRACTION.exec(text)?.[1] ?? '';
  return (
    BigInt(Math.floor(milliseconds / 1000)) * NANOSECONDS +
    BigInt(fraction.slice(0, 9).padEnd(9, '0'))
  );
}

/**
 * When a workout row last changed, in nanoseconds: the server writes finer fractions than a
 * date can hold, and two edits within one millisecond must still have an order.
 */
export function workoutRowStamp(row: MirrorRow): bigint {
  const updated = instantStamp(row.updated_at);
  const deleted = instantStamp(row.deleted_at);
  return updated > deleted ? updated : deleted;
}
