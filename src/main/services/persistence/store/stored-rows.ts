import { groupBy } from '@shared/core/group-by';
import type { StoreDatabase } from './connection';
import { isMissingTable } from './engine-errors';
import { prepareOnce } from './prepared-statements';
import { type MirrorRow, parseRow } from './rows';

function unlessMissing<T>(whenMissing: T, read: () => T): T {
  try {
    return read();
  } catch (error) {
    if (isMissingTable(error)) return whenMissing;
    throw error;
  }
}

/** The stored text of the rows with these keys; a key without a row is left out. */
export function storedTexts(
  db: StoreDatabase,
  table: string,
  keys: readonly string[],
): Map<string, string> {
  return unlessMissing(new Map(), () => {
    const rows = prepareOnce<[string], [string, string]>(
      db,
      `SELECT id, data FROM "${table}" WHERE id IN (SELECT value FROM json_each(?))`,
    )
      .raw()
      .all(JSON.stringify(keys));
    return new Map(rows);
  });
}

/** The stored rows, tombstones included, whose link field names one of these parents, by parent. */
export function storedChildren(
  db: StoreDatabase,
  table: string,
  link: string,
  parents: readonly string[],
): ReadonlyMap<unknown, readonly MirrorRow[]> {
  if (parents.length === 0) return new Map();
  // In two halves, because the index on the link begins with `deleted_at` for some tables.
  const half = (state: string) => `SELECT data FROM "${table}" WHERE deleted_at ${state}
    AND json_extract(data, '$.${link}') IN (SELECT value FROM json_each(@parents))`;
  const texts = unlessMissing<string[]>([], () =>
    db
      .prepare<{ parents: string }, string>(`${half('IS NULL')} UNION ALL ${half("> ''")}`)
      .pluck()
      .all({ parents: JSON.stringify(parents) }),
  );
  return groupBy(texts.map(parseRow), (row) => row[link]);
}
