import { documentDifferences } from '@shared/core/document-differences';
import { isFiniteNumber, isText, isUuid } from '@shared/core/guards';
import { formatInputNumber } from '@/lib/format';

/** What somebody has typed into a form's fields and the lists in them, to copy it from there. */
export const wordsIn = (fields: object): string =>
  Object.values(fields)
    .map((value) => (isText(value) && !isUuid(value) ? value : wordsWithin(value)))
    .filter(Boolean)
    .join('\n');

/** The same of a whole record, without the names that only the application reads. */
export function wordsWithin(record: unknown): string {
  if (typeof record !== 'object' || record === null)
    return isText(record) && !isUuid(record) && !/^[a-z]+(_[a-z]+)+$/.test(record) ? record : '';
  return Object.values(record).map(wordsWithin).filter(Boolean).join('\n');
}

/** What somebody has typed into a record since `saved`, single figures included. */
export const wordsSince = (saved: unknown, record: unknown): string =>
  documentDifferences(record, saved)
    .map(({ own }) => (isFiniteNumber(own) ? formatInputNumber(own) : wordsWithin(own)))
    .filter(Boolean)
    .join('\n');
