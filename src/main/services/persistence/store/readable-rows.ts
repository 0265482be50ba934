import type { SqlValue, StoreDatabase } from './connection';
import { isDamage } from './engine-errors';

/**
 * Every row of a table, in the order of insertion. Of one with damaged pages, those before the
 * first and after the last of them.
 */
export function readableRows(
  db: StoreDatabase,
  select: string,
  table: string,
  where = 'TRUE',
): SqlValue[][] {
  const from = `${select} FROM "${table}" NOT INDEXED WHERE ${where} ORDER BY _rowid_`;
  const first: SqlValue[][] = [];
  if (readInto(first, db, from)) return first;
  const last: SqlValue[][] = [];
  readInto(last, db, `${from} DESC`);
  return [...first, ...last.reverse()];
}

/** False when a damaged page stopped it. */
function readInto(rows: SqlValue[][], db: StoreDatabase, sql: string): boolean {
  try {
    for (const row of db.prepare<[], SqlValue[]>(sql).raw().iterate()) rows.push(row);
    return true;
  } catch (error) {
    if (isDamage(error)) return false;
    throw error;
  }
}
