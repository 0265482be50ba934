import { DEFAULT_PAGE_LIMIT, type PageParams, type PageQuery } from '@shared/mirror/page-query';
import type { SqlValue } from '../store/connection';
import { isSafeTableName } from '../store/layout';
import { searchedFields } from './entity-search';
import { fieldKind, unchangedField } from './field-kind';
import { type SqlClause, translateFilter, valueExpr } from './filter-sql';
import { buildMetricKeyCandidateSql } from './metric-candidates';
import { type DeletedRows, shownSql } from './shown-rows';
import { foldCase } from './text-form';

/** A page as statements over the mirror; limit and offset are bound after `values`. */
export interface SqlPage {
  readonly sql: string;
  readonly countSql: string;
  readonly values: readonly SqlValue[];
  readonly limit: number;
  readonly offset: number;
  /** The same page for a small number of matches, found by index before they are sorted. */
  readonly boundedKeySql?: string;
}

/** Such a query sees deleted rows too. */
export const queryTargetsDeletedAt = ({ filters }: PageQuery): boolean =>
  filters?.some(({ field }) => field === 'deleted_at') ?? false;

export const deletedRowsOf = (query: PageQuery): DeletedRows => ({
  includeDeleted: queryTargetsDeletedAt(query),
  withPast: query.withPast,
});

export const pageBounds = ({ offset = 0, limit = 0 }: PageParams) => ({
  offset: offset > 0 ? offset : 0,
  limit: limit > 0 ? limit : DEFAULT_PAGE_LIMIT,
});

/** Rows in whose searchable fields the text occurs, or null when SQL sees other values there. */
export function buildEntitySearchClause(table: string, search: unknown): SqlClause | null {
  if (typeof search !== 'string') return null;
  const fields = searchedFields(table).filter((field) => fieldKind(table, field) !== 'dropped');
  if (!fields.every((field) => unchangedField(table, field))) return null;
  const projection = fields.map((field) => `'${field}', json_extract(data, '$.${field}')`);
  return {
    sql: `qvd_entity_search(?, json_object(${projection.join(', ')}), ?) = 1`,
    values: [table, foldCase(search)],
  };
}

function conditionsOf(table: string, query: PageQuery): readonly SqlClause[] | null {
  const conditions: SqlClause[] = [{ sql: shownSql(deletedRowsOf(query)), values: [] }];
  if (query.search) {
    const search = buildEntitySearchClause(table, query.search);
    if (!search) return null;
    conditions.push({ ...search, sql: `(${search.sql})` });
  }
  for (const filter of query.filters ?? []) {
    const condition = translateFilter(filter, fieldKind(table, filter.field));
    if (!condition) return null;
    conditions.push(condition);
  }
  return conditions;
}

function orderOf(table: string, { orderBy, orderDir }: PageQuery): string | null {
  if (!orderBy) return 'ORDER BY _rowid_ ASC';
  const value = unchangedField(table, orderBy) ? valueExpr(orderBy) : null;
  const direction = orderDir === 'ASC' ? 'ASC' : 'DESC';
  return value && `ORDER BY ${value} ${direction} NULLS LAST, _rowid_ ASC`;
}

/**
 * Compiles a query into SQL, or returns null when the database can't return exactly the rows of the
 * in-memory query, which the caller then runs. Every value is bound; names are checked.
 */
export function buildSqlPage(table: string, query: PageQuery): SqlPage | null {
  if (!isSafeTableName(table)) return null;
  const conditions = conditionsOf(table, query);
  const order = orderOf(table, query);
  if (!conditions || !order) return null;
  const where = conditions.length ? `WHERE ${conditions.map(({ sql }) => sql).join(' AND ')}` : '';
  const from = [`FROM "${table}"`, where].filter(Boolean).join(' ');
  const boundedKeySql = buildMetricKeyCandidateSql(table, query, where, order);
  return {
    sql: `SELECT data ${from} ${order} LIMIT ? OFFSET ?`,
    countSql: `SELECT COUNT(1) AS cnt ${from}`,
    values: conditions.flatMap(({ values }) => values),
    ...pageBounds(query),
    ...(boundedKeySql && { boundedKeySql }),
  };
}
