import type { TableName } from '@shared/sdk/schema/tables';
import type { MirrorRow } from '../store/rows';
import { admittedSelectionSql } from './admitted-selection';
import { fieldPathSql } from './column-sql';
import type { AnySelection } from './query';
import type { ReaderStore } from './reader-store';
import { sourceSql } from './source-sql';

/**
 * The named fields of every admitted match, as a list for each row. All rows leave the engine as one
 * JSON text, because handing values over one at a time costs more than finding them.
 */
export function selectFieldValues(
  store: ReaderStore,
  table: TableName,
  fields: readonly string[],
  selection: AnySelection,
): readonly (readonly unknown[])[] {
  const paths = fields.map((name) => fieldPathSql(table, name)).join(', ');
  const { sql, values } = admittedSelectionSql(store, table, selection);
  const statement = `SELECT json_group_array(json_extract(data, ${paths})) AS list
    FROM ${sourceSql(store, table, selection)} WHERE ${sql}`;
  if (selection.where) store.warnIfScanning(statement, values);
  const [{ list }] = store.selectRecords(statement, values) as [{ readonly list: string }];
  return JSON.parse(list);
}

/** The id and the named fields of every admitted match. */
export function selectFields(
  store: ReaderStore,
  table: TableName,
  fields: readonly string[],
  selection: AnySelection,
): MirrorRow[] {
  const names = [...new Set(['id', ...fields])];
  return selectFieldValues(store, table, names, selection).map((values) => {
    const row: Record<string, unknown> = {};
    names.forEach((name, index) => {
      row[name] = values[index];
    });
    return row;
  });
}
