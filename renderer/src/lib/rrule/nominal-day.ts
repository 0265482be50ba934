import { DATE_LOCALE, NOMINAL_TZ, todayLocalKey } from '@shared/text/format-date';
import { calendarDatePart } from '../format/dates';

/**
 * In rules and calendars a day is the instant of its midnight in UTC, whatever the machine's zone.
 * A day made of local midnight would move every weekday of a rule, east or west of UTC.
 */

export const DAY_MS = 86_400_000;

export const midnightOf = (at: number): number => Math.floor(at / DAY_MS) * DAY_MS;

/** The day of a `YYYY-MM-DD` text (its time is ignored) or of an instant; else 1970-01-01. */
export function dtstartFromDay(day: string | Date | null | undefined): Date {
  const at = day instanceof Date ? day.getTime() : Date.parse(calendarDatePart(day) ?? '');
  return new Date(Number.isNaN(at) ? 0 : midnightOf(at));
}

/** The day that this machine's calendar shows now. */
export const todayDtstart = (): Date => dtstartFromDay(todayLocalKey());

export const nominalDayKey = (day: Date): string => day.toISOString().slice(0, 10);

/** 0 is Monday. */
export const occurrenceWeekday = (occurrence: Date): number => (occurrence.getUTCDay() + 6) % 7;

/** The same day's midnight on this machine's calendar, for code that counts in local days. */
export const occurrenceToLocalDay = (day: Date): Date =>
  new Date(day.getUTCFullYear(), day.getUTCMonth(), day.getUTCDate());

const formatIn = (options: Intl.DateTimeFormatOptions) =>
  new Intl.DateTimeFormat(DATE_LOCALE, { ...options, timeZone: NOMINAL_TZ });

const LABEL = { weekday: 'short', day: 'numeric', month: 'short' } as const;
const labelThisYear = formatIn(LABEL);
const labelOtherYear = formatIn({ ...LABEL, year: 'numeric' });

/** Fr., 11. Sept., and the year when it is another one than this; or the fields that are named. */
export function formatOccurrence(occurrence: Date, options?: Intl.DateTimeFormatOptions): string {
  if (options) return formatIn(options).format(occurrence);
  const isThisYear = occurrence.getUTCFullYear() === todayDtstart().getUTCFullYear();
  return (isThisYear ? labelThisYear : labelOtherYear).format(occurrence);
}
