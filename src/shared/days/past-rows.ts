/**
 * How the past stays as it was. A plan, a workout or a dose has no columns for the days on which its
 * schedule holds, so before it changes, a deleted copy of its row keeps what was asked for until then.
 * Nobody sees such a copy who doesn't ask for it; its id tells whose past it is, and through which day.
 */
import { compareText } from '../core/compare-text';
import { addDays, isDayKey } from './civil-day';
import type { DayTerm } from './day-term';

interface Row {
  readonly id?: string;
  readonly deleted_at?: unknown;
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

/** What the ids of a row and of its past have in common. */
export const withoutDay = (id: string) => id.slice(8, VERSION_AT) + id.slice(VERSION_AT + 1);

/** A row and its past are one: what the client did for either counts for the other. */
export const isSameRow = (a = '', b = ''): boolean =>
  a === b || ((lastKeptDay(a) ?? lastKeptDay(b)) !== null && withoutDay(a) === withoutDay(b));

export interface Form<T> {
  /** The row as it was, or as it is. */
  readonly form: T;
  /** The days on which others of its forms leave it in force. */
  readonly held: DayTerm;
  /** The row as it is now; undefined if it was deleted. */
  readonly current: T | undefined;
}

/** Whether `id` is the row whose past the other one keeps. */
const isCurrentFormOf = (id: string | undefined, pastId: string | undefined): boolean =>
  lastKeptDay(pastId) !== null && lastKeptDay(id) === null && isSameRow(id, pastId);

/** The first day that is left to a row, since others keep those before; null when none does. */
function dayAfterPast({ id }: Row, rows: readonly Row[]): string | null {
  const own = lastKeptDay(id);
  const kept = rows.flatMap((row) => (isSameRow(row.id, id) ? (lastKeptDay(row.id) ?? []) : []));
  const last = kept
    .filter((day) => own === null || day < own)
    .sort()
    .at(-1);
  return last ? addDays(last, 1) : null;
}

/** Every form that rows have had. */
export function formsOf<T extends Row>(rows: readonly T[]): Form<T>[] {
  const pasts = rows.filter(isPastRow);
  const live = rows.filter((row) => !row.deleted_at && !isPastRow(row));
  return [...live, ...pasts].map((form) => ({
    form,
    held: { from: dayAfterPast(form, pasts), to: lastKeptDay(form.id) },
    current: isPastRow(form) ? live.find(({ id }) => isCurrentFormOf(id, form.id)) : form,
  }));
}

/** The same as plain rows, each with the days on which it held. */
export const heldForms = <T extends Row>(rows: readonly T[]) =>
  formsOf(rows).map(({ form, held }) => ({ ...form, held }));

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
