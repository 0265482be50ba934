/**
 * How the past stays as it was. A plan, a workout or a dose has no columns for the days on which its
 * schedule holds, so before it changes, a deleted copy of its row keeps what was asked for until then.
 * It stays in this computer's mirror, and nobody sees it who doesn't ask for it; its id tells whose past
 * it is, and until when.
 */
import { compareText } from '../core/compare-text';
import { groupBy } from '../core/group-by';
import { addDays, isDayKey } from './civil-day';
import { instantMs } from './client-day';
import type { DayTerm } from './day-term';

interface Row {
  readonly id?: string;
  readonly deleted_at?: unknown;
}

/** Ids are random. Version 8 is the one whose bits may have a meaning. */
const VERSION_AT = 14;

export const END_OF_DAY = '24:00';

/** `until` is a last day, or a moment (`YYYY-MM-DD HH:MM` on the client's clock) in the middle of one. */
export function pastRowId(id: string, until: string): string {
  const [day = '', time = END_OF_DAY] = until.split(' ');
  return `${day.replaceAll('-', '')}-${time.replace(':', '')}-8${withoutTime(id)}`;
}

/** The last day of the past that a row keeps; null for any other row. */
export function lastKeptDay(id = ''): string | null {
  if (id[VERSION_AT] !== '8') return null;
  const day = [id.slice(0, 4), id.slice(4, 6), id.slice(6, 8)].join('-');
  return isDayKey(day) ? day : null;
}

/** Whether a row only keeps the past of another. It is none to be edited, copied or chosen. */
export const isPastRow = ({ id }: Row): boolean => lastKeptDay(id) !== null;

/** What the ids of a row and of its past have in common. */
export const withoutTime = (id: string) => id.slice(VERSION_AT + 1);

/** A row and its past are one: what the client did for either counts for the other. */
export const isSameRow = (a = '', b = ''): boolean =>
  a === b || (withoutTime(a) === withoutTime(b) && (lastKeptDay(a) ?? lastKeptDay(b)) !== null);

export interface Form<T> {
  /** The row as it was, or as it is. */
  readonly form: T;
  /** The days that others of its forms leave to it. That of a change belongs to the later form. */
  readonly held: DayTerm;
  /** The row as it is now; undefined if it was deleted. */
  readonly current: T | undefined;
}

/** `YYYY-MM-DD HH:MM`. A row that is still in force has none, which sorts after every moment. */
export function lastKeptMoment({ id = '' }: Row): string {
  const day = lastKeptDay(id);
  return day ? `${day} ${id.slice(9, 11)}:${id.slice(11, 13)}` : '~';
}

const lastWholeDay = (moment: string): string =>
  addDays(moment.slice(0, 10), moment.endsWith(END_OF_DAY) ? 0 : -1);

/** What is left to a row, since its past keeps the time before. */
function heldTerm(row: Row, pasts: readonly Row[] = []): DayTerm {
  const until = lastKeptMoment(row);
  const after = pasts
    .map(lastKeptMoment)
    .filter((moment) => moment < until)
    .sort()
    .at(-1);
  return {
    from: after ? addDays(lastWholeDay(after), 1) : null,
    to: isPastRow(row) ? lastWholeDay(until) : null,
  };
}

/** Every form that rows have had. */
export function formsOf<T extends Row>(rows: readonly T[]): Form<T>[] {
  const keyOf = ({ id = '' }: Row) => withoutTime(id);
  const pasts = rows.filter(isPastRow);
  const live = rows.filter((row) => !row.deleted_at && !isPastRow(row));
  const [pastsOf, liveOf] = [groupBy(pasts, keyOf), groupBy(live, keyOf)];
  return [...live, ...pasts].map((form) => ({
    form,
    held: heldTerm(form, pastsOf.get(keyOf(form))),
    current: isPastRow(form) ? liveOf.get(keyOf(form))?.[0] : form,
  }));
}

/** The same as plain rows, each with the time for which it held. */
export const heldForms = <T extends Row>(rows: readonly T[]) =>
  formsOf(rows).map(({ form, held }) => ({ ...form, held }));

/**
 * What a row asked for on a day, or at a moment of it: its past that keeps it, else the row as it is.
 * What was done at an instant was done before every later change, of which the day may know nothing.
 */
export function formOnDay<T extends Row>(
  rows: readonly T[],
  id: string,
  moment: string,
  doneAt?: string,
): T | undefined {
  const done = instantMs(doneAt) ?? Infinity;
  return rows
    .filter(
      (row) =>
        isSameRow(row.id, id) &&
        (moment <= lastKeptMoment(row) || done < (instantMs(String(row.deleted_at)) ?? 0)),
    )
    .sort((a, b) => compareText(lastKeptMoment(a), lastKeptMoment(b)))[0];
}
