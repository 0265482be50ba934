/*
 * Turns the where object of a selection into one SQL condition with bound values. The row range,
 * the rule for shown rows and the caller's conditions are joined by AND; each named column leads
 * to a comparison, and a nested anyOf leads back to the start with its own where objects. SQL text
 * and values travel together and are joined in the same order, because the placeholders are
 * positional. Two helpers read the same conditions without making SQL, for callers that need the
 * listed values.
 */
import { isRecord } from '@shared/core/guards';
import type { TableName } from '@shared/sdk/schema/tables';
import type { SqlClause } from '../query/filter-sql';
import { shownSql } from '../query/shown-rows';
import type { SqlValue } from '../store/connection';
import { isWordList, notAmongWordsSql } from '../store/word-lists';
import { columnSql, isDayColumn } from './column-sql';
import type { AnySelection, AnyWhere } from './query';

/**
 * Matches a day without a time, such as 2024-05-01, and not a timestamp that begins with one.
 */
const BARE_DAY = /^\d{4}-\d{2}-\d{2}$/;
const IN_LIST = 'IN (SELECT value FROM json_each(?))';

export const clause = (sql: string, ...values: SqlValue[]): SqlClause => ({ sql, values });

/**
 * Each clause gets its own parentheses, so an OR inside an AND keeps its meaning. Without clauses
 * the text is empty and whenEmpty takes its place.
 */
function joined(clauses: readonly SqlClause[], operator: string, whenEmpty: string): SqlClause {
  return {
    sql: clauses.map(({ sql }) => `(${sql})`).join(` ${operator} `) || whenEmpty,
    values: clauses.flatMap(({ values }) => values),
  };
}

/**
 * An empty AND is true and an empty OR is false: an empty where object restricts nothing, while an
 * empty anyOf matches no row.
 */
export const allOf = (...clauses: SqlClause[]): SqlClause => joined(clauses, 'AND', '1');
export const anyOf = (...clauses: SqlClause[]): SqlClause => joined(clauses, 'OR', '0');

/** The list is bound as one JSON value, so it may have any length. */
export const inList = (expression: string, list: unknown): SqlClause =>
  clause(`${expression} ${IN_LIST}`, JSON.stringify(list));
export const notInList = (expression: string, list: readonly string[]): SqlClause =>
  clause(`${expression} NOT ${IN_LIST}`, JSON.stringify(list));

/**
 * SQLite has no boolean type, so true is bound as 1 and false as 0.
 */
function bindable(value: unknown): SqlValue {
  if (typeof value === 'boolean') return Number(value);
  if (typeof value === 'string' || typeof value === 'number' || value === null) return value;
  throw new Error('A condition takes a string, a number, a boolean or null');
}

function comparison(column: string, isDay: boolean, operator: string, value: unknown): SqlClause {
  const isWholeDay = isDay && typeof value === 'string' && BARE_DAY.test(value);
  // Called only by the operators that need it: for the array of an IN list, bindable would throw.
  const upper = () => (isWholeDay ? `${value}T23:59:59.999Z` : bindable(value));
  // Cuts a stored timestamp to its day, so 2024-05-01T08:00:00Z counts as 2024-05-01 in a list of
  // days.
  const exact = isDay ? `substr(${column}, 1, 10)` : column;
  switch (operator) {
    case 'equals':
      if (value === null) return clause(`${column} IS NULL`);
      // A range leaves the column bare, so an index on it stays usable, which substr would
      // prevent.
      return isWholeDay
        ? clause(`${column} BETWEEN ? AND ?`, value, upper())
        : clause(`${column} = ?`, bindable(value));
    case 'not':
      if (value === null) return clause(`${column} IS NOT NULL`);
      // IS NOT also keeps rows whose column is null; with <> the result would be null and the row
      // would be lost.
      return clause(`${exact} IS NOT ?`, bindable(value));
    case 'in':
      return inList(exact, value);
    case 'notIn':
      if (isWordList(value)) return clause(notAmongWordsSql(exact, value));
      // For a null column IN gives null instead of 0, and IS NOT 1 keeps that row.
      return clause(`(${exact} ${IN_LIST}) IS NOT 1`, JSON.stringify(value));
    case 'gt':
      // After a whole day means after its last millisecond: for 2024-05-01 a reading at noon of
      // that day is not matched.
      return clause(`${column} > ?`, upper());
    case 'gte':
      return clause(`${column} >= ?`, bindable(value));
    case 'lt':
      return clause(`${column} < ?`, bindable(value));
    case 'lte':
      return clause(`${column} <= ?`, upper());
    default:
      throw new Error(`Unknown operator ${operator}`);
  }
}

function conditionsOn(table: TableName, name: string, condition: unknown): SqlClause[] {
  // Skipping it would turn a missing client id into a query for every client.
  if (condition === undefined) throw new Error(`The condition on ${table}.${name} is undefined`);
  if (name === 'anyOf' && Array.isArray(condition)) {
    const alternatives = condition.map((where) => whereSql(table, where));
    return [anyOf(...alternatives)];
  }
  const column = columnSql(table, name);
  // Thousands of rows may lack a link, where the planner expects ten: the plus keeps it off the index.
  if (condition === null && name.endsWith('_id')) return [clause(`+${column} IS NULL`)];
  // A plain value is short for equals. Several operators on one column must all hold, as in a
  // range of gte and lt.
  return Object.entries(isRecord(condition) ? condition : { equals: condition })
    .filter(([, value]) => value !== undefined)
    .map(([operator, value]) => comparison(column, isDayColumn(table, name), operator, value));
}

const whereSql = (table: TableName, where: AnyWhere): SqlClause =>
  allOf(...Object.entries(where).flatMap(([name, value]) => conditionsOn(table, name, value)));

/** The WHERE condition of a selection. Values are bound and column names checked. */
export function selectionSql(table: TableName, selection: AnySelection): SqlClause {
  // A part excludes its lower bound and includes its upper one, so parts that end and start at 500
  // share no row.
  const { where = {}, part } = selection;
  return allOf(
    ...(part ? [clause('_rowid_ > ? AND _rowid_ <= ?', part.after, part.upTo)] : []),
    clause(shownSql(selection)),
    whereSql(table, where),
  );
}

/** The values that a condition restricts its column to, or null if it doesn't list them. */
export function listedValues(condition: unknown): readonly unknown[] | null {
  // A bare string counts as a list of one. Other forms, such as an object with equals, give null.
  if (typeof condition === 'string') return [condition];
  return isRecord(condition) && Array.isArray(condition.in) ? condition.in : null;
}

/** The people to whom a selection is restricted, if it is. */
export const selectedPeople = ({ where }: AnySelection): readonly unknown[] | undefined =>
  listedValues(where?.user_id) ?? undefined;
