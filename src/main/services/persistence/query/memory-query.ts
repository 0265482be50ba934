/*
 * Answers a page query over rows that are already in memory. The search narrows the rows first,
 * then the filters, then the sort orders what is left, and the page is cut last so that the total
 * counts every match. Each filter becomes a test once, before the rows are walked. The results
 * have to agree with those of the compiled SQL page, so a change of meaning here needs its
 * counterpart there.
 */
import type { PagedResult, PageFilter, PageQuery } from '@shared/mirror/page-query';
import { relates, sortAdvanced } from './comparison';
import { matchesEntitySearch } from './entity-search';
import { pageBounds } from './page-query';
import { foldCase, isMissing, searchableText, textForm } from './text-form';

type Row = Readonly<Record<string, unknown>>;
type Test = (row: Row) => boolean;

const everything: Test = () => true;

/**
 * A single value counts as a list of one, so `in` with 'a' means the same as with ['a'].
 */
const textsOf = (value: unknown): ReadonlySet<string> =>
  new Set((Array.isArray(value) ? value : [value]).map(textForm));

/** Prepares a filter once for all rows. An operator without a meaning here filters nothing. */
function testFor({ field, op, value }: PageFilter): Test {
  // Equality compares the text form with its case kept, while the operators that look inside a
  // text use the folded needle: 'Anna' contains 'ANNA' but doesn't equal it.
  const text = textForm(value);
  const needle = foldCase(text);
  switch (op) {
    case 'eq':
      return (row) => textForm(row[field]) === text;
    // Rows without a value pass too, as long as the text form of a missing value differs from the
    // text asked for.
    case 'neq':
      return (row) => textForm(row[field]) !== text;
    case 'in': {
      // Built outside the returned test, so the list is converted once and not for every row.
      const texts = textsOf(value);
      return (row) => texts.has(textForm(row[field]));
    }
    case 'notIn': {
      const texts = textsOf(value);
      return (row) => !texts.has(textForm(row[field]));
    }
    case 'contains':
      // The star searches the JSON of the whole row, so field names match as well as values.
      return field === '*'
        ? (row) => foldCase(JSON.stringify(row)).includes(needle)
        : (row) => searchableText(row[field]).includes(needle);
    case 'startsWith':
      return (row) => searchableText(row[field]).startsWith(needle);
    case 'endsWith':
      return (row) => searchableText(row[field]).endsWith(needle);
    case 'lt':
    case 'lte':
    case 'gt':
    case 'gte':
      return (row) => relates(row[field], op, value);
    case 'between': {
      // A range without two bounds filters nothing. With them, both ends belong to the range.
      if (!Array.isArray(value) || value.length < 2) return everything;
      const [from, to] = value;
      return (row) => relates(row[field], 'gte', from) && relates(row[field], 'lte', to);
    }
    case 'isNull':
      return (row) => isMissing(row[field]);
    case 'isNotNull':
      return (row) => !isMissing(row[field]);
    default:
      return everything;
  }
}

/** The rows that pass every filter, in their order. */
function applyAdvancedFilters<R extends Row>(
  rows: readonly R[],
  filters: readonly PageFilter[] | undefined,
): readonly R[] {
  if (!filters?.length) return rows;
  const tests = filters.map(testFor);
  return rows.filter((row) => tests.every((test) => test(row)));
}

/**
 * Without a field the rows keep their order. Any direction but 'ASC', also an absent one, sorts
 * downwards.
 */
const applyAdvancedSort = <R extends Row>(
  rows: readonly R[],
  orderBy: string | undefined,
  orderDir: PageQuery['orderDir'],
): readonly R[] => (orderBy ? sortAdvanced(rows, (row) => row[orderBy], orderDir === 'ASC') : rows);

/** A page of rows that are in memory already: the same rows as the compiled page gives. */
export function applyAdvancedQuery<R extends Row>(
  rows: readonly R[],
  query: PageQuery,
  table = '',
): PagedResult<R> {
  const { search, filters, orderBy, orderDir } = query;
  // False for a search that is no text and empty for an empty one; both leave all rows in.
  const term = typeof search === 'string' && foldCase(search);
  const found = term ? rows.filter((row) => matchesEntitySearch(table, row, term)) : rows;
  const sorted = applyAdvancedSort(applyAdvancedFilters(found, filters), orderBy, orderDir);
  const { offset, limit } = pageBounds(query);
  return { items: sorted.slice(offset, offset + limit), total: sorted.length };
}
