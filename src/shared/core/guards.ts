/** Type guards for values whose origin we don't trust. */

export type UnknownRecord = Readonly<Record<string, unknown>>;

export function isRecord(value: unknown): value is UnknownRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** An optional argument record: anything that isn't a record counts as an empty one. */
export function asRecord(value: unknown): UnknownRecord {
  return isRecord(value) ? value : {};
}

/** Whatever is no list counts as an empty one. */
export const asArray = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);

const UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/i;

export function isUuid(value: unknown): value is string {
  return typeof value === 'string' && UUID.test(value);
}

export const isText = (value: unknown): value is string => typeof value === 'string';

export const isFiniteNumber = (value: unknown): value is number => Number.isFinite(value);

export const isWhole = (value: unknown, least = -Infinity, most = Infinity): value is number =>
  isFiniteNumber(value) && Number.isSafeInteger(value) && value >= least && value <= most;

export const isOneOf = <const T>(options: readonly T[], value: unknown): value is T =>
  options.some((option) => option === value);

/** A non-empty string, or null. */
export const textOrNull = (value: unknown): string | null =>
  isText(value) && value !== '' ? value : null;

/** The parsed JSON; undefined when it is invalid. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
