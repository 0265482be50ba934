/*
 * Lets SQL statements compare values with the same code as the in-memory query, by registering
 * JavaScript functions on a connection. SQLite passes a value with its JSON type,
 * decodeStoredValue restores what the row held, and the shared text helpers then decide. Tests
 * answer 1 or 0, because compiled pages compare their result with 1.
 */
import { isRecord } from '@shared/core/guards';
import type { StoreDatabase } from '../store/connection';
import { numberForm } from './comparison';
import { matchesEntitySearch } from './entity-search';
import { decodeStoredValue, isMissing, searchableText, textForm } from './text-form';

/**
 * The value is folded to lower case for all but neq, and the needle is taken as given, so callers
 * bind a needle that is already folded: "Ann" contains "an", but not "An".
 */
const TEXT_TESTS: Readonly<Record<string, (value: unknown, needle: string) => boolean>> = {
  neq: (value, needle) => textForm(value) !== needle,
  contains: (value, needle) => searchableText(value).includes(needle),
  startsWith: (value, needle) => searchableText(value).startsWith(needle),
  endsWith: (value, needle) => searchableText(value).endsWith(needle),
};

function textFilter(value: unknown, jsonType: unknown, operation: unknown, needle: unknown): 0 | 1 {
  const test = TEXT_TESTS[String(operation)];
  if (!test) throw new Error('Unsupported scalar text filter');
  return test(decodeStoredValue(value, jsonType), String(needle)) ? 1 : 0;
}

function entitySearch(table: unknown, projection: unknown, query: unknown): 0 | 1 {
  const row: unknown = JSON.parse(String(projection));
  return isRecord(row) && matchesEntitySearch(String(table), row, String(query)) ? 1 : 0;
}

function storedNumber(value: unknown): number | null {
  // Null stands for whatever has no number, so that such rows sort and compare as SQL NULL.
  const number = isMissing(value) ? Number.NaN : numberForm(value);
  return Number.isNaN(number) ? null : number;
}

/**
 * Held weakly, so remembering a connection doesn't keep it alive.
 */
const registered = new WeakSet<StoreDatabase>();

/** The functions by which compiled pages compare values just as the in-memory query does. */
export function registerSdkQueryFunctions(db: StoreDatabase): void {
  if (registered.has(db)) return;
  const pure = { deterministic: true };
  db.function('qvd_text_filter', pure, textFilter);
  db.function('qvd_entity_search', pure, entitySearch);
  db.function('qvd_number', pure, storedNumber);
  db.function('qvd_text', pure, (value, jsonType) => textForm(decodeStoredValue(value, jsonType)));
  registered.add(db);
}
