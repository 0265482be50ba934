import type { SqlValue } from './connection';
import type { MirrorRow } from './rows';

interface Store {
  hasTable(table: string): boolean;
  getRowsSql(table: string, sql: string, values: readonly SqlValue[]): MirrorRow[];
}

/** The live rows of a local table with one of these values at a path that `LOCAL_INDEXES` lists. */
export const rowsHaving = (
  store: Store,
  table: string,
  path: string,
  values: readonly string[],
): MirrorRow[] =>
  store.hasTable(table)
    ? store.getRowsSql(
        table,
        `SELECT data FROM ${table} WHERE +deleted_at IS NULL
          AND json_extract(data, '$.${path}') IN (SELECT value FROM json_each(?))`,
        [JSON.stringify(values)],
      )
    : [];
