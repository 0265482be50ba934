/** JSON columns arrive parsed from some writers and as JSON text from others. */
import { asRecord, isRecord, isText, parseJson, type UnknownRecord } from './guards';

export const jsonValue = (column: unknown): unknown =>
  isText(column) ? parseJson(column) : column;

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
