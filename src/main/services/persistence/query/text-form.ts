/** Represents a field that a row doesn't have. */
const ABSENT_TEXT = 'undefined';
const OBJECT_TEXT = '[object Object]';

/** The one text that a value is compared by, in the database and in memory alike. */
export function textForm(value: unknown): string {
  if (typeof value === 'string') return value;
  if (value === undefined) return ABSENT_TEXT;
  if (Array.isArray(value)) return value.map(memberText).join(',');
  if (typeof value === 'object' && value !== null) return OBJECT_TEXT;
  return String(value);
}

const memberText = (member: unknown): string => (isMissing(member) ? '' : textForm(member));

export const isMissing = (value: unknown): value is null | undefined =>
  value === null || value === undefined;

/** Lower case by the rules of Unicode, the same in every locale. */
export const foldCase = (text: string): string => text.toLowerCase();

/** What `contains`, `startsWith` and `endsWith` look into. */
export const searchableText = (value: unknown): string => foldCase(memberText(value));

/** True for a text that only a field holding that very text can have as its text form. */
export const isSelectorText = (value: unknown): value is string =>
  typeof value === 'string' && value !== 'null' && value !== ABSENT_TEXT;

/** A row's own value from what the database gives for it: the extracted value and its JSON type. */
export function decodeStoredValue(value: unknown, jsonType: unknown): unknown {
  switch (jsonType) {
    case null:
      return undefined;
    case 'null':
      return null;
    case 'true':
      return true;
    case 'false':
      return false;
    case 'array':
    case 'object':
      return typeof value === 'string' ? JSON.parse(value) : value;
    default:
      return value;
  }
}
