import { DAY_MS, dateOnly } from '../days/civil-day';

/**
 * In rules and calendars a day is the instant of its midnight in UTC, whatever the machine's zone.
 * A day made of local midnight would move every weekday of a rule, east or west of UTC.
 */

export const midnightOf = (at: number): number => Math.floor(at / DAY_MS) * DAY_MS;

/** The day of a `YYYY-MM-DD` text (its time is ignored) or of an instant; else 1970-01-01. */
export function dtstartFromDay(day: string | Date | null | undefined): Date {
  const at = day instanceof Date ? day.getTime() : Date.parse(dateOnly(day) ?? '');
  return new Date(Number.isNaN(at) ? 0 : midnightOf(at));
}

export const nominalDayKey = (day: Date): string => day.toISOString().slice(0, 10);

/** 0 is Monday. */
export const occurrenceWeekday = (occurrence: Date): number => (occurrence.getUTCDay() + 6) % 7;
