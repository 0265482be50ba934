/** JSON columns arrive parsed from some writers and as JSON text from others. */
import { asRecord, isRecord, isText, parseJson, type UnknownRecord } from './guards';

export const jsonValue = (column: unknown): unknown =>
  isText(column) ? parseJson(column) : column;

/** A text that holds a list or a record is read as that; any other value is itself. */
export const decodedDocument = (value: unknown): unknown =>
  isText(value) && /^\s*[[{]/.test(value) ? (parseJson(value) ?? value) : value;

/** Other programs write some lists in braces. Where there is none, somebody has typed such a text. */
export function listInBraces(value: unknown): readonly unknown[] | undefined {
  const [, items] = isText(value) ? (/^\{([^{}:]+)\}$/.exec(value) ?? []) : [];
  return items?.split(',').map((item) => parseJson(item) ?? item);
}

/** The code of the failure when an edit would replace what `isUnreadable`. */
export const UNREADABLE_DOCUMENT = 'UNREADABLE_DOCUMENT';

/** Whether a column for lists or records holds something else, which no edit may replace. */
export const isUnreadable = (column: unknown): boolean =>
  column !== undefined &&
  !(isText(column) && column.trim() === '') &&
  typeof (listInBraces(column) ?? jsonValue(column)) !== 'object';

/** Empty when the column holds no list. */
export function jsonList(column: unknown): readonly unknown[] {
  const value = jsonValue(column);
  return Array.isArray(value) ? value : [];
}

/** Empty when the column holds no record. */
export const jsonRecord = (column: unknown): UnknownRecord => asRecord(jsonValue(column));

export function jsonRecordOrNull(column: unknown): UnknownRecord | null {
  const value = jsonValue(column);
  return isRecord(value) ? value : null;
}
