import { tableColumns } from '@shared/sdk/schema/tables';

/**
 * What the database may expect in a field of a row:
 * - `text`, `number`, `boolean`: only that (or nothing), exactly as queries return it;
 * - `open`: any value, as queries return it;
 * - `converted`: reads turn decimal text into a number;
 * - `dropped`: whatever is stored, reads leave the field out.
 */
export type FieldKind = 'text' | 'number' | 'boolean' | 'open' | 'converted' | 'dropped';

const KIND_BY_COLUMN = {
  uuid: 'text',
  text: 'text',
  instant: 'text',
  day: 'text',
  number: 'number',
  decimal: 'converted',
  boolean: 'boolean',
  list: 'open',
  json: 'open',
} as const satisfies Record<string, FieldKind>;

/** Keys and timestamps are strings in every table, also where its other columns aren't known. */
const ALWAYS_TEXT = /^id$|_id$|^(created|updated|deleted)_at$/;

const declared = new Map(
  [...tableColumns].map(([table, columns]) => [
    table,
    new Map(columns.map(({ name, kind }) => [name, KIND_BY_COLUMN[kind]])),
  ]),
);

export function fieldKind(table: string, field: string): FieldKind {
  const columns = declared.get(table);
  if (columns) return columns.get(field) ?? 'dropped';
  return ALWAYS_TEXT.test(field) ? 'text' : 'open';
}

/** Whether the stored JSON of the field holds what a query returns for it. */
export function unchangedField(table: string, field: string): boolean {
  const kind = fieldKind(table, field);
  return kind !== 'converted' && kind !== 'dropped';
}
