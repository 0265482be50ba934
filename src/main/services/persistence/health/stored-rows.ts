import type { SdkStorageService, SqlValue } from '../sdk-storage';
import { type MirrorRow, parseRow } from '../store/rows';

/** The column that names the person whose data a row is. */
export const subjectColumn = (table: string) =>
  table === 'profiles' ? 'id' : "json_extract(data, '$.user_id')";

/**
 * Rows as they are stored, read past the daily view: what is redacted and written back must keep
 * every field, also those that queries drop. `table` and `condition` are our own text.
 */
export function selectStoredRows(
  store: SdkStorageService,
  table: string,
  condition: string,
  values: readonly SqlValue[],
): MirrorRow[] {
  if (!store.hasTable(table)) return [];
  return store
    .rawSelect(`SELECT data FROM ${table} WHERE ${condition}`, values, true)
    .map(([data]) => parseRow(String(data)));
}
