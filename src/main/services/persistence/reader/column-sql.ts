import { redactableFields } from '@shared/health/health-redaction';
import { isRepeatedReading, requiresHealthPolicy } from '@shared/health/health-tables';
import type { ColumnKind } from '@shared/sdk/schema/table-definition';
import { type TableName, tableColumns } from '@shared/sdk/schema/tables';
import { isFieldName } from '../store/layout';

const kindOf = (table: TableName, column: string): ColumnKind | undefined =>
  tableColumns.get(table)?.find(({ name }) => name === column)?.kind;

export const isDayColumn = (table: TableName, column: string): boolean =>
  kindOf(table, column) === 'day';

/**
 * Consent blanks these columns only after a row has left the database, so SQL would still see, and
 * give away, their values.
 */
const isRedactable = (table: TableName, column: string): boolean =>
  (requiresHealthPolicy(table) && redactableFields.includes(column)) ||
  isRepeatedReading(table, column);

/** A column's path in the stored JSON, as an SQL literal. */
export function fieldPathSql(table: TableName, column: string): string {
  if (!isFieldName(column) || (tableColumns.has(table) && !kindOf(table, column))) {
    throw new Error(`Unknown column ${table}.${column}`);
  }
  if (isRedactable(table, column)) {
    throw new Error(`${table}.${column} depends on health consent: evaluate it on the rows`);
  }
  return `'$.${column}'`;
}

/** The SQL expression for a column, spelt as in the indexes so that they apply. */
export function columnSql(table: TableName, column: string): string {
  if (column === 'id' || column === 'updated_at') return column;
  const stored = `json_extract(data, ${fieldPathSql(table, column)})`;
  return kindOf(table, column) === 'decimal' ? `CAST(${stored} AS REAL)` : stored;
}

/** A select list that presents the stored JSON as ordinary columns. */
export function columnListSql(table: TableName): string {
  const listed = tableColumns.get(table)?.map(({ name }) => name) ?? ['created_at', 'updated_at'];
  return [...new Set(['id', ...listed])]
    .filter((column) => !isRedactable(table, column))
    .map((column) => `${columnSql(table, column)} AS "${column}"`)
    .join(', ');
}
