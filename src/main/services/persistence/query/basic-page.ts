/*
 * Selects a page by row ids in the database, or returns null when the conditions can't be settled
 * there and the rows have to be read first. Without a sort field SQL cuts the page itself; with
 * one, all matching ids are sorted here, kept in a cache and sliced. The in-memory variant takes
 * its bounds and sort from the same helpers, so that both ways page alike.
 */
import type { PagedResult, PageParams } from '@shared/mirror/page-query';
import type { StoreDatabase } from '../store/connection';
import { isFieldName, isSafeTableName } from '../store/layout';
import { sortBasic } from './comparison';
import { matchesEntitySearch } from './entity-search';
import { unchangedField } from './field-kind';
import type { SqlClause } from './filter-sql';
import { cachedPageIds, currentPageCache, retainPageIds } from './page-id-cache';
import { buildEntitySearchClause, pageBounds } from './page-query';
import { decodeStoredValue, foldCase } from './text-form';

export interface BasicPageSelection {
  /** Row ids of the page, in order. */
  readonly ids: readonly string[];
  /**
   * All matching rows, not just those on the page.
   */
  readonly total: number;
}

/**
 * A missing value passes as 0; negative numbers, fractions and NaN do not.
 */
const isCount = (value = 0): boolean => Number.isInteger(value) && value >= 0;

/** The ids of a simple page, or null when its rows must be read before they can be paged. */
export function selectBasicPage(
  db: StoreDatabase,
  table: string,
  params: PageParams,
): BasicPageSelection | null {
  if (!isSafeTableName(table) || !isCount(params.offset) || !isCount(params.limit)) return null;
  const { offset, limit } = pageBounds(params);
  const search = params.search ? buildEntitySearchClause(table, params.search) : null;
  // Going on without a clause would return rows that don't match the search.
  if (params.search && !search) return null;
  const matches: SqlClause = {
    sql: `FROM "${table}" WHERE deleted_at IS NULL${search ? ` AND (${search.sql})` : ''}`,
    values: search?.values ?? [],
  };
  if (!params.orderBy) return selectStoredOrder(db, matches, offset, limit);
  // The name becomes part of the SQL text in `sortedIds`, so it has to pass this check first.
  if (!isFieldName(params.orderBy) || !unchangedField(table, params.orderBy)) return null;
  const ids = sortedIds(db, table, matches, params.orderBy, params);
  // With 25 ids, offset 20 and limit 10 give the last 5 ids and a total of 25.
  return { ids: ids.slice(offset, offset + limit), total: ids.length };
}

function selectStoredOrder(
  db: StoreDatabase,
  { sql, values }: SqlClause,
  offset: number,
  limit: number,
): BasicPageSelection {
  const count = db.prepare<unknown[], number>(`SELECT COUNT(1) ${sql}`).pluck();
  // Row number order keeps successive pages from overlapping while the table is unchanged.
  const page = db.prepare<unknown[], string>(`SELECT id ${sql} ORDER BY _rowid_ LIMIT ? OFFSET ?`);
  return { ids: page.pluck().all(...values, limit, offset), total: count.get(...values) ?? 0 };
}

/** All matching ids in page order; further pages of the same list are cut from the cached one. */
function sortedIds(
  db: StoreDatabase,
  table: string,
  { sql, values }: SqlClause,
  orderBy: string,
  { search, orderDir }: PageParams,
): readonly string[] {
  const descending = orderDir === 'DESC';
  // Offset and limit stay out of the key, so every page of a list shares one entry; a missing and
  // an empty search share it too.
  const key = JSON.stringify([table, search || '', orderBy, descending]);
  const cache = currentPageCache(db);
  const held = cache && cachedPageIds(cache, key);
  if (held) return held;
  const path = `'$.${orderBy}'`;
  // The JSON type is read as well because `json_extract` returns 1 for both `true` and the number
  // 1. Rows with equal values keep this row number order, since the sort is stable.
  const rows = db
    .prepare<unknown[], [id: string, value: unknown, jsonType: string | null]>(
      `SELECT id, json_extract(data, ${path}), json_type(data, ${path}) ${sql} ORDER BY _rowid_`,
    )
    .raw()
    .all(...values);
  // Sorted here and not in SQL: `sortBasic` compares texts by locale, unlike the database's binary
  // order.
  const ids = sortBasic(
    rows,
    ([, value, jsonType]) => decodeStoredValue(value, jsonType),
    descending,
  ).map(([id]) => id);
  if (cache) retainPageIds(cache, key, ids);
  return ids;
}

/** The same page of rows that are in memory already. */
export function basicPage<R extends Readonly<Record<string, unknown>>>(
  rows: readonly R[],
  params: PageParams,
  table: string,
): PagedResult<R> {
  const { search, orderBy, orderDir } = params;
  const { offset, limit } = pageBounds(params);
  // Folded once for all rows; an empty term filters nothing.
  const term = search && foldCase(search);
  const found = term ? rows.filter((row) => matchesEntitySearch(table, row, term)) : rows;
  const sorted = orderBy ? sortBasic(found, (row) => row[orderBy], orderDir === 'DESC') : found;
  return { items: sorted.slice(offset, offset + limit), total: sorted.length };
}
