import { heavyTurn } from '@main/services/heavy-turn';
import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import { slices } from '@shared/core/slices';
import { linkColumnsOf } from '@shared/sdk/schema/references';
import type { TableName } from '@shared/sdk/schema/tables';
import { DAILY_READ_VIEW } from '../daily-metrics/read-rewrite';
import type { SqlClause } from '../query/filter-sql';
import type { MirrorRow } from '../store/rows';
import type { AnySelection, AnyWhere } from './query';
import type { ReaderStore } from './reader-store';
import { sourceSql } from './source-sql';
import { inList, listedValues, selectionSql } from './where-sql';

/** A few milliseconds, and still only about ten when every row's page must be decrypted first. */
const PAGE_ROWS = 500;
/** Of all clients' plans, each of which may hold the meals of a week, 500 would hold up a window. */
const WHOLE_TABLE_PAGE_ROWS = 100;

/** A client may have years of rows; any other parent has a handful. */
const keysPerLookup = (column: string): number =>
  /^(?:user|client|client_contract)_id$/.test(column) ? 4 : 250;

/** Pages of keys that include every match, each found by a short indexed lookup. */
function* candidates(
  store: ReaderStore,
  table: TableName,
  selection: AnySelection,
  source: string,
): Generator<SqlClause> {
  // No index knows the numbers that the view gives to cached days.
  const key = source === DAILY_READ_VIEW ? 'id' : '_rowid_';
  function* lookUp(where: AnyWhere) {
    // Indexes lack the id and whether a row is deleted, for which each row would have to be decrypted.
    const { sql, values } = selectionSql(table, { where, includeDeleted: true, withPast: true });
    const list = `SELECT json_group_array(${key}) FROM ${source} WHERE ${sql}`;
    const keys: readonly unknown[] = JSON.parse(String(store.rawSelect(list, values)[0]?.[0]));
    // With the empty page, the event loop turns after the lookup, too.
    for (const page of [[], ...slices(keys, PAGE_ROWS)]) yield inList(key, page);
  }
  const { anyOf, ...where } = selection.where ?? {};
  const column = ['id', ...linkColumnsOf(table)].find((c) => listedValues(where[c]));
  // Each alternative has an index, as where a plan names its client or its contract.
  if (!column && anyOf) return yield* lookUp({ ...where, anyOf });
  if (!column) return yield* everyId(store, table);

  for (const keys of slices([...new Set(listedValues(where[column]))], keysPerLookup(column)))
    yield* lookUp({ ...where, [column]: { in: keys } });
}

function* everyId(store: ReaderStore, table: TableName): Generator<SqlClause> {
  const sql = `SELECT id FROM "${table}" WHERE id > ? ORDER BY id LIMIT ${WHOLE_TABLE_PAGE_ROWS}`;
  let ids = store.rawSelect(sql, ['']).flat();
  while (ids.length > 0) {
    yield inList('id', ids);
    ids = store.rawSelect(sql, [String(ids.at(-1))]).flat();
  }
}

/** Returns a check that throws once the account or its rights differ from now. */
function captureScope(store: ReaderStore): () => void {
  const owner = store.getMirrorOwner();
  const revision = store.getAnalyticsScopeRevision();
  return () => {
    if (store.getMirrorOwner() !== owner) throw new AnalyticsReadSupersededError('identity');
    if (store.getAnalyticsScopeRevision() !== revision) {
      throw new AnalyticsReadSupersededError('protection');
    }
  };
}

export async function* scanPages(
  store: ReaderStore,
  table: TableName,
  selection: AnySelection,
): AsyncGenerator<MirrorRow[], void> {
  const assertSameScope = captureScope(store);
  const { sql, values } = selectionSql(table, selection);
  const source = sourceSql(store, table, selection);
  for (const byKey of candidates(store, table, selection, source)) {
    // The unary plus keeps the planner on the primary key.
    const page = `SELECT data FROM ${source} WHERE ${byKey.sql} AND +(${sql})`;
    const rows = store.getRowsSql(table, page, [...byKey.values, ...values]);
    if (rows.length > 0) yield rows;
    await heavyTurn();
    assertSameScope();
  }
}
