/** Each check returns its value or throws at the first error. Nothing is repaired or defaulted. */

import { isRecord, isText, isUuid, isWhole, type UnknownRecord } from '../core/guards';
import { DAY_MS } from '../days/civil-day';

export class ProgramTemplateError extends Error {
  override readonly name = 'ProgramTemplateError';

  constructor(readonly code: string) {
    super(code);
  }
}

export function demand(condition: unknown, code = 'invalid_template'): asserts condition {
  if (!condition) throw new ProgramTemplateError(code);
}

const NIL_UUID = '00000000-0000-0000-0000-000000000000';
const MAX_DEPTH = 64;

export const uuid = (value: unknown): value is string =>
  isUuid(value) && value === value.toLowerCase() && value !== NIL_UUID;

/** With the `u` flag, only a surrogate without its partner matches. */
export const validUnicode = (text: string): boolean => !/\p{Surrogate}/u.test(text);

function isJson(value: unknown, ancestors: readonly unknown[]): boolean {
  if (ancestors.length > MAX_DEPTH) return false;
  if (isText(value)) return validUnicode(value);
  if (typeof value === 'number') return Math.abs(value) <= Number.MAX_SAFE_INTEGER;
  if (value === null || typeof value === 'boolean') return true;
  if (typeof value !== 'object' || ancestors.includes(value)) return false;

  const isList = Array.isArray(value);
  const names = Reflect.ownKeys(value).filter((name) => !isList || name !== 'length');
  const isPlain = isList
    ? names.length === value.length && names.every((name, index) => name === String(index))
    : [Object.prototype, null].includes(Object.getPrototypeOf(value));
  const path = [...ancestors, value];
  const isJsonProperty = (name: string | symbol) => {
    // An accessor has no `value`, and undefined isn't JSON.
    const property = Object.getOwnPropertyDescriptor(value, name);
    return (
      isText(name) && validUnicode(name) && property?.enumerable && isJson(property.value, path)
    );
  };
  return isPlain && names.every(isJsonProperty);
}

/** Only what survives JSON unchanged can compile to the same program here and on the server. */
export function assertJson(value: unknown, code: string): void {
  demand(isJson(value, []), code);
}

export function object(value: unknown, allowed?: readonly string[]): UnknownRecord {
  demand(isRecord(value));
  demand(!allowed || Object.keys(value).every((name) => allowed.includes(name)));
  return value;
}

export function array(value: unknown, min: number, max: number): readonly unknown[] {
  demand(Array.isArray(value) && value.length >= min && value.length <= max);
  return value;
}

export function integer(value: unknown, min: number, max: number): number {
  demand(isWhole(value, min, max));
  return value;
}

export function key(value: unknown): string {
  demand(isText(value) && /^[a-z][a-z0-9_-]{0,63}$/.test(value));
  return value;
}

/** German and English must both be there, whichever is asked for. */
export function localized(value: unknown, locale: string): string {
  const texts = object(value);
  for (const [code, text] of Object.entries(texts)) {
    demand(/^[a-z]{2}(?:-[A-Z]{2})?$/.test(code) && isText(text) && /[^ \t\r\n]/.test(text));
  }
  const text = texts[locale];
  demand(texts.de && texts.en && isText(text));
  return text;
}

export function notes(value: unknown, locale: string): string | null {
  if (value === undefined || value === null) return null;
  return isText(value) ? value : localized(value, locale);
}

/** The day for a number of days since 1970-01-01. */
export function dateString(dayNumber: number): string {
  const midnight = new Date(dayNumber * DAY_MS);
  const year = midnight.getUTCFullYear();
  demand(year >= 1 && year <= 9999, 'invalid_date');
  return midnight.toISOString().slice(0, 10);
}

/** The number of days since 1970-01-01. */
export function date(value: unknown): number {
  demand(isText(value) && /^\d{4}-\d\d-\d\d$/.test(value), 'invalid_date');
  const dayNumber = Date.parse(`${value}T00:00:00Z`) / DAY_MS;
  demand(dateString(dayNumber) === value, 'invalid_date');
  return dayNumber;
}
