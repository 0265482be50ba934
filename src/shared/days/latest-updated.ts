import { instantMs } from './client-day';

/** The row that was updated last; of equals the first, and one without a stamp loses to any. */
export function latestUpdated<Row extends { readonly updated_at?: string | null | undefined }>(
  rows: readonly Row[],
): Row | undefined {
  const stamp = (row: Row) => instantMs(row.updated_at) ?? -Infinity;
  if (!rows.length) return undefined;
  return rows.reduce((latest, row) => (stamp(row) > stamp(latest) ? row : latest));
}
