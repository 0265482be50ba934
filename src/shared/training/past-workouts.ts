/**
 * A workout has no column for the days on which its rule holds. When the rule changes while the plan
 * runs, or the workout is deleted, a row of its own keeps what it asked for until then as single
 * dates, a form that all the clients' applications read. Its id tells whose past it is, and through
 * which day.
 */
import { isDayKey } from '../days/civil-day';

/** Ids are random. Version 8 is the one whose bits may have a meaning. */
const VERSION_AT = 14;

export const pastWorkoutId = (id: string, lastDay: string): string =>
  `${lastDay.replaceAll('-', '')}${id.slice(8, VERSION_AT)}8${id.slice(VERSION_AT + 1)}`;

/** The last day of the past that a row keeps; null for any other workout. */
export function lastKeptDay(id: string): string | null {
  const day = [id.slice(0, 4), id.slice(4, 6), id.slice(6, 8)].join('-');
  return id[VERSION_AT] === '8' && isDayKey(day) ? day : null;
}

/** Whether a row only keeps the past of a workout. It is none to be edited, copied or chosen. */
export const isPastWorkout = ({ id }: { readonly id: string }): boolean => lastKeptDay(id) !== null;

const withoutDay = (id: string) => id.slice(8, VERSION_AT) + id.slice(VERSION_AT + 1);

/** A workout and its past are one, and a session of either fulfils the other. */
export const isSameWorkout = (a: string, b: string): boolean =>
  a === b || ((lastKeptDay(a) ?? lastKeptDay(b)) !== null && withoutDay(a) === withoutDay(b));

/** Whether `id` is the workout whose past the other row keeps. */
export const isCurrentFormOf = (id: string | undefined, pastId: string): boolean =>
  id !== undefined && id !== pastId && lastKeptDay(id) === null && isSameWorkout(id, pastId);
