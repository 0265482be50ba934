import { isTableName, type TableName } from '@shared/sdk/schema/tables';
import type { ZodType } from 'zod';
import type { SqlClause } from '../query/filter-sql';
import { opensTablePosition, sqlTokens, tokenName } from '../query/sql-tokens';
import type { SqlValue } from '../store/connection';
import { admittedSelectionSql } from './admitted-selection';
import { columnListSql } from './column-sql';
import type { AnyWhere, Where } from './query';
import type { ReaderStore } from './reader-store';
import { sourceSql } from './source-sql';

export interface Aggregate<Row> {
  /** Every table that `sql` reads, each narrowed to the rows it needs. */
  readonly from: { readonly [T in TableName]?: Where<T> };
  /** Tables of `from` whose deleted rows count too. */
  readonly includeDeleted?: readonly TableName[];
  /**
   * A SELECT over those tables, which appear with their catalogued columns: decimals as numbers,
   * booleans as 1 and 0, days as stored. Columns that health consent can blank are left out.
   *
   * Join children as `ON child.parent_id = +parent.id`: without the plus, SQLite applies the id's
   * text affinity to the comparison and can't use the child's index.
   */
  readonly sql: string;
  /** Bound to the `?` placeholders of `sql`. */
  readonly values?: readonly SqlValue[];
  /** Checks each result row, keyed by the column names of `sql`. */
  readonly row: ZodType<Row>;
}

const LEADING_WITH = /^\s*with\s+(?:recursive\s+)?/i;

/** An undeclared table would be read as stored: with deleted rows and without health admission. */
function assertDeclared(sql: string, declared: readonly string[]): void {
  const tokens = sqlTokens(sql);
  const undeclared = tokens
    .filter((_, index) => opensTablePosition(tokens[index - 1]))
    .map(tokenName)
    .find((name) => isTableName(name) && !declared.includes(name));
  if (undeclared) throw new Error(`The aggregate reads ${undeclared}, which "from" doesn't list`);
}

/** The complete statement: each table is shadowed by a CTE of its selected, admitted rows. */
export function aggregateSql(store: ReaderStore, aggregate: Aggregate<unknown>): SqlClause {
  const from: Readonly<Record<string, AnyWhere | undefined>> = aggregate.from;
  const tables = Object.keys(from).filter(isTableName);
  assertDeclared(aggregate.sql, tables);
  const sources = tables.map((table) => {
    const includeDeleted = aggregate.includeDeleted?.includes(table);
    const selection = { where: from[table], includeDeleted };
    const rows = admittedSelectionSql(store, table, selection);
    const source = sourceSql(store, table, selection);
    const select = `SELECT ${columnListSql(table)} FROM ${source}`;
    return { ...rows, sql: `"${table}" AS NOT MATERIALIZED (${select} WHERE ${rows.sql})` };
  });
  const body = aggregate.sql.replace(LEADING_WITH, ', ');
  return {
    sql: `WITH ${sources.map(({ sql }) => sql).join(', ')} ${body}`,
    values: [...sources.flatMap(({ values }) => values), ...(aggregate.values ?? [])],
  };
}
