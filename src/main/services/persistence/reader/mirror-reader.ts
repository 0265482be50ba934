import { knownUntil } from '@shared/days/unknown-days';
import type { TableName } from '@shared/sdk/schema/tables';
import type { FieldValues, RowFields, TableRow } from '@shared/sdk/table-row';
import { sdkStorage } from '../sdk-storage';
import type { SqlValue } from '../store/connection';
import { type MirrorRow, rowKeyFor } from '../store/rows';
import { admittedSelectionSql, selectedSubjectsLosingRows } from './admitted-selection';
import { type Aggregate, aggregateSql } from './aggregate';
import { columnSql } from './column-sql';
import { selectFields, selectFieldValues } from './field-selection';
import type { AnySelection, ColumnOf, Part, RowQuery, Selection } from './query';
import { ReadMemo, type Steps } from './read-memo';
import type { ReaderStore } from './reader-store';
import { scanPages } from './scan';
import { sourceSql } from './source-sql';
import { selectionSql } from './where-sql';

/** Stored with the tables' cursors and cleared with them: when the clients' records were fetched. */
export const RECORDS_FETCHED_MARK = '_client_records';

/** A few milliseconds, also when they must be decrypted first. */
const PART_ROWS = 1000;

/** The store has run the row through the table's schema, from which `TableRow` also derives. */
const typed = <T extends TableName>(row: MirrorRow) => row as TableRow<T>;

function orderSql(table: TableName, orderBy: Readonly<Record<string, string | undefined>>): string {
  const terms = Object.entries(orderBy).map(
    ([column, direction]) =>
      `${columnSql(table, column)} ${direction === 'desc' ? 'DESC' : 'ASC'} NULLS LAST`,
  );
  // The unary plus stops the planner from walking the whole table to save a small sort.
  return terms.length > 0 ? `${terms.join(', ')}, id` : '+_rowid_';
}

/**
 * How read models query the mirror: typed by the catalogue, read-only, and always after health
 * admission, counts and aggregates included. Deleted rows are left out unless asked for.
 *
 * Everything but `scan`, `collect` and `inParts` is synchronous, so consecutive calls see the same
 * state, and blocks the main loop for about 5 ms per 1,000 rows returned.
 */
export class MirrorReader {
  constructor(private readonly store: ReaderStore) {}

  get<T extends TableName>(table: T, id: string): TableRow<T> | null {
    const row = this.store.getRowById(table, id);
    return row && typed<T>(row);
  }

  /** The rows that exist among any number of ids. */
  byIds<T extends TableName>(
    table: T,
    ids: Iterable<string>,
    { includeDeleted }: Pick<Selection<T>, 'includeDeleted'> = {},
  ): Map<string, TableRow<T>> {
    const rows = this.#select(table, { where: { id: { in: [...ids] } }, includeDeleted }, {});
    return new Map(rows.map((row) => [rowKeyFor(table, row) ?? '', typed<T>(row)]));
  }

  /** Fewer rows than `limit` always means that there are no more. */
  rows<T extends TableName>(table: T, query: RowQuery<T> = {}): TableRow<T>[] {
    return this.#select(table, query, query.orderBy ?? {}, query.limit).map(typed<T>);
  }

  /**
   * Only the named scalar columns of every match, in insertion order and as SQL sees them (booleans
   * as 1 and 0). Several times faster than `rows`, which parses and validates each row whole.
   * Not for measurements, whose daily view has no insertion order.
   */
  columns<T extends Exclude<TableName, 'metric_entries'>, C extends ColumnOf<T>>(
    table: T,
    columns: readonly C[],
    selection: Selection<T> = {},
  ): Readonly<Record<C, SqlValue>>[] {
    const { sql, values } = admittedSelectionSql(this.store, table, selection);
    const list = columns.map((column) => `${columnSql(table, column)} AS "${column}"`).join(', ');
    const statement = `SELECT ${list} FROM "${table}" WHERE ${sql} ORDER BY +_rowid_`;
    // No index helps whoever wants every row.
    if (selection.where) this.store.warnIfScanning(statement, values);
    return this.store.selectRecords(statement, values) as Record<C, SqlValue>[];
  }

  /**
   * The id and the named fields of every match, as stored, for thousands of rows of which little is
   * needed: several fields come faster than from `columns`, but in insertion order only `inParts`.
   */
  fields<T extends TableName, C extends ColumnOf<T>>(
    table: T,
    fields: readonly [C, ...C[]],
    selection: Selection<T> = {},
  ): RowFields<T, C | 'id'>[] {
    return selectFields(this.store, table, fields, selection).map(typed<T>);
  }

  /**
   * Only the values of the named fields, in that order: a page gets thousands of rows twice as fast
   * without their names. At least two fields.
   */
  fieldValues<T extends TableName, const Names extends readonly [ColumnOf<T>, ...ColumnOf<T>[]]>(
    table: T,
    names: Names,
    selection: Selection<T> = {},
  ): FieldValues<T, Names>[] {
    return selectFieldValues(this.store, table, names, selection) as FieldValues<T, Names>[];
  }

  /**
   * For `readInSteps`: all that `read` returns for a large table, of which each step gives it a part.
   * Neighbours lie together in the file, so no step decrypts the pages of another.
   */
  *inParts<Row>(
    table: Exclude<TableName, 'metric_entries'>,
    read: (part: Part) => readonly Row[],
  ): Steps<readonly Row[]> {
    const rows: Row[] = [];
    const next = `SELECT max(number) FROM
      (SELECT _rowid_ AS number FROM "${table}" WHERE _rowid_ > ? ORDER BY 1 LIMIT ${PART_ROWS})`;
    for (let after = 0; ; ) {
      const upTo = Number(this.store.rawSelect(next, [after])[0]?.[0]);
      if (!upTo) return rows;
      rows.push(...read({ after, upTo }));
      after = upTo;
      yield;
    }
  }

  /** Keeps what was made of one of this reader's queries until one of these tables changes. */
  memo<Value>(...tables: readonly TableName[]): ReadMemo<Value> {
    return new ReadMemo(this.store, tables);
  }

  /** When the server was last asked for all that clients have recorded; null if it isn't known. */
  recordsFetchedAt(): string | null {
    return this.store.getSyncCursor(RECORDS_FETCHED_MARK);
  }

  /** As of when figures about what people did are computed. */
  knownUntil(now = Date.now()): number {
    return knownUntil(this.recordsFetchedAt(), now);
  }

  first<T extends TableName>(table: T, query: Omit<RowQuery<T>, 'limit'>): TableRow<T> | null {
    return this.rows(table, { ...query, limit: 1 })[0] ?? null;
  }

  count<T extends TableName>(table: T, selection: Selection<T> = {}): number {
    const { sql, values } = admittedSelectionSql(this.store, table, selection);
    const statement = `SELECT COUNT(1) FROM ${sourceSql(this.store, table, selection)} WHERE ${sql}`;
    this.store.warnIfScanning(statement, values);
    return Number(this.store.rawSelect(statement, values)[0]?.[0]);
  }

  /** Groups, joins or projects in SQL. Throws when a result row doesn't fit its schema. */
  aggregate<Row>(aggregate: Aggregate<Row>): Row[] {
    const { sql, values } = aggregateSql(this.store, aggregate);
    this.store.warnIfScanning(sql, values);
    return this.store.selectRecords(sql, values).map((record) => aggregate.row.parse(record));
  }

  /**
   * Every match, a page at a time and in no particular order, letting the event loop run between
   * pages. No row comes twice unless it moves to another parent meanwhile. Throws
   * `AnalyticsReadSupersededError` if the account or a consent changes before the end.
   */
  async *scan<T extends TableName>(
    table: T,
    selection: Selection<T> = {},
  ): AsyncGenerator<TableRow<T>[], void> {
    for await (const page of scanPages(this.store, table, selection)) yield page.map(typed<T>);
  }

  /** All pages of a `scan` in one list. */
  async collect<T extends TableName>(table: T, selection?: Selection<T>): Promise<TableRow<T>[]> {
    const rows: TableRow<T>[] = [];
    for await (const page of this.scan(table, selection)) rows.push(...page);
    return rows;
  }

  #select(
    table: TableName,
    selection: AnySelection,
    orderBy: Readonly<Record<string, string | undefined>>,
    limit?: number,
  ): MirrorRow[] {
    const { store } = this;
    const { sql, values } = selectionSql(table, selection);
    const from = `FROM ${sourceSql(this.store, table, selection)} WHERE ${sql}`;
    const page = `SELECT data ${from} ORDER BY ${orderSql(table, orderBy)} LIMIT ? OFFSET ?`;
    store.warnIfScanning(page, [...values, limit ?? -1, 0]);
    if (limit === undefined) return store.getRowsSql(table, page, [...values, -1, 0]);
    if (!Number.isSafeInteger(limit) || limit < 0) throw new Error(`Invalid limit ${limit}`);

    const hasRowAt = (offset: number) =>
      store.rawSelect(`SELECT 1 ${from} LIMIT 1 OFFSET ?`, [...values, offset]).length > 0;
    const mayLoseRows = selectedSubjectsLosingRows(store, table, selection)?.length !== 0;
    let rows = store.getRowsSql(table, page, [...values, limit, 0]);
    // Admission runs after LIMIT, so a short page is refilled, with twice as many rows each time.
    for (let read = limit; mayLoseRows && rows.length < limit && hasRowAt(read); read *= 2) {
      rows = rows.concat(store.getRowsSql(table, page, [...values, read, read]));
    }
    return rows.slice(0, limit);
  }
}

/** The reader of this process's mirror. Tests build their own over `eachTestStore().store`. */
export const mirrorReader = new MirrorReader(sdkStorage);
