import type { FilterType, PageFilter } from '@shared/mirror/page-query';
import type { SqlValue } from '../store/connection';
import { isFieldName } from '../store/layout';
import type { FieldKind } from './field-kind';
import { foldCase, isSelectorText, textForm } from './text-form';

export interface SqlClause {
  readonly sql: string;
  readonly values: readonly SqlValue[];
}

/** A longer `in` list travels as one bound JSON text. */
const MAX_PLACEHOLDERS = 400;

const OWN_COLUMNS: ReadonlySet<string> = new Set(['id', 'updated_at', 'deleted_at']);

const COMPARISONS = { gt: '>', gte: '>=', lt: '<', lte: '<=' } as const;

/** Filters come from pages, so their types are validated first. */
const FILTER_TYPES: ReadonlySet<FilterType> = new Set([
  'text',
  'number',
  'date',
  'enum',
  'boolean',
]);

/** The row field in SQL, or null for a name that must not reach a statement's text. */
function columnExpr(field: string): string | null {
  if (!isFieldName(field)) return null;
  return OWN_COLUMNS.has(field) ? field : jsonField(field);
}

const jsonField = (field: string): string => `json_extract(data, '$.${field}')`;
/** Every key is a text: to ask its row's JSON would parse all of them. */
const jsonType = (field: string): string =>
  field === 'id' ? "'text'" : `json_type(data, '$.${field}')`;

/**
 * The field's value in SQL. A local delete stamps the `deleted_at` column in another form than the
 * row itself, so only its null tests may read the column.
 */
export const valueExpr = (field: string): string | null =>
  field === 'deleted_at' ? jsonField(field) : columnExpr(field);

const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : [value]);

/** The field as the text that `eq` and `in` compare, or null when SQL can't compute it. */
function textOperand(field: string, kind: FieldKind): string | null {
  if (kind === 'text') return valueExpr(field);
  return kind === 'open' ? `qvd_text(${jsonField(field)}, ${jsonType(field)})` : null;
}

function equality({ field, type, op, value }: PageFilter, kind: FieldKind): SqlClause | null {
  if (type === 'number' || (type === 'boolean' && op === 'in')) return null;
  const texts = (op === 'eq' ? [value] : listOf(value)).map(textForm);
  // The selector texts leave out those that also represent a null or an absent field.
  if (texts.length === 0 || !texts.every(isSelectorText)) return null;
  if (type === 'boolean' && kind === 'boolean') return booleanEquality(field, texts);
  const operand = textOperand(field, kind);
  if (operand === null) return null;
  if (op === 'eq') return { sql: `${operand} = ?`, values: texts };
  return texts.length > MAX_PLACEHOLDERS
    ? { sql: `${operand} IN (SELECT value FROM json_each(?))`, values: [JSON.stringify(texts)] }
    : { sql: `${operand} IN (${texts.map(() => '?').join(', ')})`, values: texts };
}

function booleanEquality(field: string, [text]: readonly string[]): SqlClause | null {
  if (text !== 'true' && text !== 'false') return null;
  return { sql: `${jsonField(field)} = ?`, values: [text === 'true' ? 1 : 0] };
}

function exclusion({ field, type, value }: PageFilter): SqlClause | null {
  if (field !== 'id' || type !== 'text') return null;
  const texts = listOf(value).map(textForm);
  return { sql: 'id NOT IN (SELECT value FROM json_each(?))', values: [JSON.stringify(texts)] };
}

function textTest({ field, op, value }: PageFilter, kind: FieldKind): SqlClause | null {
  if (kind === 'converted') return null;
  const needle = op === 'neq' ? textForm(value) : foldCase(textForm(value));
  return {
    sql: `qvd_text_filter(${valueExpr(field)}, ${jsonType(field)}, ?, ?) = 1`,
    values: [op, needle],
  };
}

/** A bound that SQL compares as the in-memory query would, or null. */
function coerceRelational(type: FilterType, value: unknown): string | number | null {
  if (type === 'number') return typeof value === 'number' && !Number.isNaN(value) ? value : null;
  return type !== 'boolean' && typeof value === 'string' ? value : null;
}

/**
 * `condition` receives the field's expression; each of `bounds` is bound to one of its
 * placeholders.
 */
function relation(
  { field, type }: PageFilter,
  kind: FieldKind,
  bounds: readonly unknown[],
  condition: (expression: string) => string,
): SqlClause | null {
  const values = bounds.map((bound) => coerceRelational(type, bound));
  if (values.some((value) => value === null)) return null;
  // Decimal text counts as its number; compared as it is, any text would outrank every number.
  if (type === 'number') return { sql: condition(`qvd_number(${valueExpr(field)})`), values };
  if (kind === 'text') return { sql: condition(`${valueExpr(field)}`), values };
  const comparesAsNumber = values.some((value) => !Number.isNaN(Number(value)));
  if (kind !== 'open' || comparesAsNumber) return null;
  return { sql: `(${jsonType(field)} = 'text' AND ${condition(jsonField(field))})`, values };
}

/** One filter in SQL, or null when only the in-memory query gives its exact meaning. */
export function translateFilter(filter: PageFilter, kind: FieldKind): SqlClause | null {
  const { field, type, op, value } = filter;
  const column = columnExpr(field);
  if (column === null || !FILTER_TYPES.has(type) || kind === 'dropped') return null;
  switch (op) {
    case 'eq':
    case 'in':
      return equality(filter, kind);
    case 'notIn':
      return exclusion(filter);
    case 'neq':
    case 'contains':
    case 'startsWith':
    case 'endsWith':
      return textTest(filter, kind);
    case 'gt':
    case 'gte':
    case 'lt':
    case 'lte':
      return relation(filter, kind, [value], (is) => `${is} ${COMPARISONS[op]} ?`);
    case 'between':
      if (!Array.isArray(value) || value.length < 2) return null;
      return relation(filter, kind, value.slice(0, 2), (is) => `${is} BETWEEN ? AND ?`);
    case 'isNull':
      return { sql: `${column} IS NULL`, values: [] };
    case 'isNotNull':
      return { sql: `${column} IS NOT NULL`, values: [] };
    default:
      return null;
  }
}
