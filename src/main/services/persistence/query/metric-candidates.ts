import { ACTIVE_METRIC_SOURCES } from '@shared/metrics/active-sources';
import type { PageFilter, PageQuery } from '@shared/mirror/page-query';

/**
 * Up to this many matches the bounded form costs nothing extra. Above, it loses what it saves by
 * reading its rows twice: twice the time at 5000 of 100,000 entries.
 */
export const METRIC_KEY_CANDIDATE_LIMIT = 500;

const MAX_KEYS = 400;
const ACTIVE_SOURCES: ReadonlySet<unknown> = new Set(ACTIVE_METRIC_SOURCES);

const isFilledText = (value: unknown): boolean => typeof value === 'string' && value !== '';

const isClientFilter = ({ field, type, op, value }: PageFilter): boolean =>
  field === 'user_id' && type === 'text' && op === 'eq' && isFilledText(value);

function isKeyFilter({ field, type, op, value }: PageFilter): boolean {
  if (field !== 'metric_key' || (type !== 'text' && type !== 'enum')) return false;
  if (op === 'eq') return isFilledText(value);
  if (op !== 'in' || !Array.isArray(value)) return false;
  return value.length >= 1 && value.length <= MAX_KEYS && value.every(isFilledText);
}

const isActiveSourceFilter = ({ field, type, op, value }: PageFilter): boolean =>
  field === 'source_type' &&
  type === 'enum' &&
  op === 'in' &&
  Array.isArray(value) &&
  value.length === ACTIVE_SOURCES.size &&
  new Set(value).size === ACTIVE_SOURCES.size &&
  value.every((source) => ACTIVE_SOURCES.has(source));

const isDayBound =
  (bound: PageFilter['op']) =>
  ({ field, type, op, value }: PageFilter): boolean =>
    field === 'measured_at' && type === 'date' && op === bound && isFilledText(value);

/** What the calendar queries: a client's entries made by people, between two days. */
const isHumanCalendar = ({ orderBy, orderDir }: PageQuery, filters: readonly PageFilter[]) =>
  orderBy === 'id' &&
  orderDir === 'ASC' &&
  filters.length === 4 &&
  [isActiveSourceFilter, isDayBound('gte'), isDayBound('lte')].every((is) => filters.some(is));

/**
 * The page as a search by index first and a sort of what was found after, for the queries of one
 * client's metrics. Otherwise, the database may walk all entries in the order of the page.
 */
export function buildMetricKeyCandidateSql(
  table: string,
  query: PageQuery,
  whereSql: string,
  orderSql: string,
): string | undefined {
  const filters = query.filters ?? [];
  if (table !== 'metric_entries' || filters.some(({ field }) => field === 'deleted_at')) return;
  if (!filters.some(isClientFilter)) return;
  if (!filters.some(isKeyFilter) && !isHumanCalendar(query, filters)) return;
  const order = orderSql.replace(/_rowid_ ASC$/, 'entry._rowid_ ASC');
  return (
    'WITH metric_key_candidates AS MATERIALIZED ' +
    `(SELECT _rowid_ AS candidate_rowid FROM "${table}" ${whereSql}) ` +
    `SELECT entry.data FROM metric_key_candidates CROSS JOIN "${table}" AS entry ` +
    `ON entry._rowid_ = metric_key_candidates.candidate_rowid ${order} LIMIT ? OFFSET ?`
  );
}
