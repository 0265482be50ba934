/**
 * A workout, a supplement and a habit have no columns for the days on which their schedule holds.
 * When it changes, or the row is deleted, a row of its own keeps what was asked for until then, in a
 * form that all the clients' applications read. Its id tells whose past it is, and through which day.
 */
import { compareText } from '../core/compare-text';
import { addDays, isDayKey } from './civil-day';

interface Row {
  readonly id?: string;
}

/** Ids are random. Version 8 is the one whose bits may have a meaning. */
const VERSION_AT = 14;

export const pastRowId = (id: string, lastDay: string): string =>
  `${lastDay.replaceAll('-', '')}${id.slice(8, VERSION_AT)}8${id.slice(VERSION_AT + 1)}`;

/** The last day of the past that a row keeps; null for any other row. */
export function lastKeptDay(id = ''): string | null {
  if (id[VERSION_AT] !== '8') return null;
  const day = [id.slice(0, 4), id.slice(4, 6), id.slice(6, 8)].join('-');
  return isDayKey(day) ? day : null;
}

/** Whether a row only keeps the past of another. It is none to be edited, copied or chosen. */
export const isPastRow = ({ id }: Row): boolean => lastKeptDay(id) !== null;

const withoutDay = (id: string) => id.slice(8, VERSION_AT) + id.slice(VERSION_AT + 1);

/** A row and its past are one: what the client did for either counts for the other. */
export const isSameRow = (a = '', b = ''): boolean =>
  a === b || ((lastKeptDay(a) ?? lastKeptDay(b)) !== null && withoutDay(a) === withoutDay(b));

/** Whether `id` is the row whose past the other one keeps. */
export const isCurrentFormOf = (id: string | undefined, pastId: string | undefined): boolean =>
  lastKeptDay(pastId) !== null && lastKeptDay(id) === null && isSameRow(id, pastId);

/** The first day that is left to a row, since others keep those before; null when none does. */
export function dayAfterPast({ id }: Row, rows: readonly Row[]): string | null {
  const own = lastKeptDay(id);
  const kept = rows.flatMap((row) => (isSameRow(row.id, id) ? (lastKeptDay(row.id) ?? []) : []));
  const last = kept
    .filter((day) => own === null || day < own)
    .sort()
    .at(-1);
  return last ? addDays(last, 1) : null;
}

/** What a row asked for on a day: its past that keeps that day, else the row as it is now. */
export function formOnDay<T extends Row>(
  rows: readonly T[],
  id: string,
  day: string,
): T | undefined {
  const until = ({ id }: Row) => lastKeptDay(id) ?? '9';
  return rows
    .filter((row) => isSameRow(row.id, id) && day <= until(row))
    .sort((a, b) => compareText(until(a), until(b)))[0];
}
