import type { PageFilter, PageQuery } from '@shared/mirror/page-query';
import type { SqlValue } from '../store/connection';
import { isSafeTableName } from '../store/layout';
import { fieldKind } from './field-kind';
import { type SqlClause, translateFilter } from './filter-sql';

type Row = Record<string, unknown>;

/** What candidate queries need from the local store. */
export interface CandidateStore {
  getRowsSql(table: string, sql: string, values: readonly SqlValue[]): Row[];
  canFilterBeforeHealthAdmission(table: string, fields: readonly string[]): boolean;
  hasTable(table: string): boolean;
}

const selectsByText = ({ type, op }: PageFilter): boolean =>
  type === 'text' && (op === 'eq' || op === 'in');

/** Runs a query; a table that doesn't exist yet has no rows. */
export function rowsUnlessAbsent(store: CandidateStore, table: string, read: () => Row[]): Row[] {
  try {
    return read();
  } catch (error) {
    const absent = /no such table/i.test(String(error)) && !store.hasTable(table);
    if (!absent) throw error;
    return [];
  }
}

/**
 * The rows among which a query's matches must be, found by the filters that health admission can't
 * invalidate; null when there is none. The caller still runs the whole query over them.
 */
export function getAdmittedRowCandidates(
  store: CandidateStore,
  table: string,
  query: PageQuery,
  includeSoftDeleted = false,
): Row[] | null {
  if (!isSafeTableName(table)) return null;
  const clauses: SqlClause[] = [];
  for (const filter of query.filters ?? []) {
    const clause = selectsByText(filter) && translateFilter(filter, fieldKind(table, filter.field));
    if (clause && store.canFilterBeforeHealthAdmission(table, [filter.field])) clauses.push(clause);
  }
  if (!clauses.length) return null;
  const conditions = clauses.map(({ sql }) => sql);
  if (!includeSoftDeleted) conditions.push('deleted_at IS NULL');
  const sql = `SELECT data FROM "${table}" WHERE ${conditions.join(' AND ')} ORDER BY +_rowid_ ASC`;
  const values = clauses.flatMap((clause) => clause.values);
  return rowsUnlessAbsent(store, table, () => store.getRowsSql(table, sql, values));
}
