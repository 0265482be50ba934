/*
 * Compares written values with what the server returns, which may spell them differently. Plain
 * equality comes first, then the rule for the column's kind. `matchesRow` asks this for every
 * written field and ignores other fields of the row.
 */
import { isText, type UnknownRecord } from '@shared/core/guards';
import { jsonValue } from '@shared/core/json-column';
import { dateOnly } from '@shared/days/civil-day';
import { parseIntList, parseStringList } from '@shared/habits/vocabulary';
import { tableColumns } from '@shared/sdk/schema/tables';
import { aiValuesEqual } from './digests';

/** Whether the server holds a written value, in whichever form it returns that kind of column. */
export function matchesServerField(
  table: string,
  field: string,
  expected: unknown,
  actual: unknown = null,
): boolean {
  if (aiValuesEqual(expected, actual)) return true;
  // Null matches nothing but null, and a field absent from the row counts as null. Without this
  // line a decimal 0 would match null, as `Number(null)` is 0.
  if (expected === null || actual === null) return false;
  const isHabitList = table === 'habits' && (field === 'weekdays' || field === 'scheduled_times');
  if (isHabitList && isText(expected) && /^\{.*\}$/.test(expected))
    return aiValuesEqual((field === 'weekdays' ? parseIntList : parseStringList)(expected), actual);

  switch (tableColumns.get(table)?.find(({ name }) => name === field)?.kind) {
    case 'day':
      return dateOnly(expected) === dateOnly(actual);
    case 'instant':
      return Date.parse(String(expected)) === Date.parse(String(actual));
    case 'decimal':
      // `'2.50'` and `2.5` agree here, while text that is no number becomes NaN and matches
      // nothing.
      return Number(expected) === Number(actual);
    case 'json':
      return aiValuesEqual(jsonValue(expected) ?? expected, jsonValue(actual) ?? actual);
    default:
      return false;
  }
}

export const matchesRow = (table: string, values: UnknownRecord, row: UnknownRecord): boolean =>
  Object.entries(values).every(([field, value]) =>
    matchesServerField(table, field, value, row[field]),
  );
