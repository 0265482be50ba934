import { heavyTurn } from '@main/services/heavy-turn';
import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import { slices } from '@shared/core/slices';
import { linkColumnsOf } from '@shared/sdk/generated/references';
import type { TableName } from '@shared/sdk/generated/tables';
import type { SqlClause } from '../query/filter-sql';
import type { MirrorRow } from '../store/rows';
import { columnSql } from './column-sql';
import type { AnySelection } from './query';
import type { ReaderStore } from './reader-store';
import { allOf, inList, listedValues, selectionSql } from './where-sql';

/** A few milliseconds, and still only about ten when every row's page must be decrypted first. */
const PAGE_ROWS = 500;
/** Of all clients' plans, each of which may hold the meals of a week, 500 would hold up a window. */
const WHOLE_TABLE_PAGE_ROWS = 100;

/** A client may have years of rows; any other parent has a handful. */
const keysPerLookup = (column: string): number =>
  /^(?:user|client|client_contract)_id$/.test(column) ? 4 : 250;

/** Pages of ids that include every match, each found by a short indexed lookup. */
function* candidateIds(
  store: ReaderStore,
  table: TableName,
  selection: AnySelection,
): Generator<readonly unknown[]> {
  const lookUp = ({ sql, values }: SqlClause) => {
    const ids = store.rawSelect(`SELECT id FROM "${table}" WHERE ${sql}`, values).flat();
    // An empty page still lets the event loop turn.
    return ids.length > 0 ? slices(ids, PAGE_ROWS) : [[]];
  };
  // Each alternative has an index, as where a plan names its client or its contract.
  if (selection.where?.anyOf) return yield* lookUp(selectionSql(table, selection));
  const column = ['id', ...linkColumnsOf(table)].find((c) => listedValues(selection.where?.[c]));
  if (!column) return yield* everyId(store, table);

  const condition = selection.where?.[column];
  const { [column]: _, ...others } = selection.where ?? {};
  const narrowed = selectionSql(table, { ...selection, where: others });
  for (const keys of slices([...new Set(listedValues(condition))], keysPerLookup(column))) {
    yield* lookUp(allOf(inList(columnSql(table, column), keys), narrowed));
  }
}

function* everyId(store: ReaderStore, table: TableName): Generator<readonly unknown[]> {
  const sql = `SELECT id FROM "${table}" WHERE id > ? ORDER BY id LIMIT ${WHOLE_TABLE_PAGE_ROWS}`;
  let ids = store.rawSelect(sql, ['']).flat();
  while (ids.length > 0) {
    yield ids;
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
  for (const ids of candidateIds(store, table, selection)) {
    const byId = inList('id', ids);
    // The unary plus keeps the planner on the primary key.
    const page = `SELECT data FROM "${table}" WHERE ${byId.sql} AND +(${sql})`;
    const rows = store.getRowsSql(table, page, [...byId.values, ...values]);
    if (rows.length > 0) yield rows;
    await heavyTurn();
    assertSameScope();
  }
}
