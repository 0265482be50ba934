/**
 * Arithmetic on `YYYY-MM-DD` day keys. A key has no zone, so no clock change can move it, and keys
 * compare as text. Nothing here throws: arithmetic on an unreadable key returns an empty key.
 */

import { twoDigits } from '../text/clock-text';

export const MINUTE_MS = 60_000;
export const HOUR_MS = 3_600_000;
export const DAY_MS = 86_400_000;

declare const form: unique symbol;

/**
 * `YYYY-MM-DD`. Any text passes for one, except what is known to be an instant: its first ten
 * characters are the day in UTC, which is seldom the client's.
 */
export type DayKey = string & { readonly [form]?: 'day' };
/** ISO 8601 in UTC. */
export type InstantText = string & { readonly [form]?: 'instant' };

/** A date column arrives as a bare day or as that day's UTC midnight. */
export const DATE_COLUMN = /^\d{4}-\d{2}-\d{2}(T00:00:00(\.0+)?Z)?$/;

const LEADING_DAY = /^\d{4}-(0[1-9]|1[0-2])-(0[1-9]|[12]\d|3[01])/;

export interface DayParts {
  readonly year: number;
  /** 1 is January. */
  readonly month: number;
  readonly dayOfMonth: number;
}

export const dayParts = (day: DayKey): DayParts => ({
  year: Number(day.slice(0, 4)),
  month: Number(day.slice(5, 7)),
  dayOfMonth: Number(day.slice(8, 10)),
});

export const dayOfParts = ({ year, month, dayOfMonth }: DayParts): DayKey =>
  `${String(year).padStart(4, '0')}-${twoDigits(month)}-${twoDigits(dayOfMonth)}`;

/** `month` 1 is January. */
export const daysInMonth = (year: number, month: number): number =>
  new Date(Date.UTC(year, month, 0)).getUTCDate();

/** The day written at the start of a date or timestamp, whatever time and offset follow it. */
export function dateOnly(value: unknown): DayKey | null {
  if (typeof value !== 'string' || !LEADING_DAY.test(value)) return null;
  const { year, month, dayOfMonth } = dayParts(value);
  return dayOfMonth <= 28 || dayOfMonth <= daysInMonth(year, month) ? value.slice(0, 10) : null;
}

/** True for a bare, existing day; false for a timestamp and for 30 February. */
export const isDayKey = (value: unknown): value is DayKey =>
  typeof value === 'string' && dateOnly(value) === value;

/** Like `dateOnly`, but also accepts surrounding blanks and a `Date` at UTC midnight. */
export function toDayKey(value: unknown): DayKey | null {
  if (value instanceof Date) return dateOnly(ymdUtc(value));
  return typeof value === 'string' ? dateOnly(value.trim()) : null;
}

const midnightMs = (day: DayKey): number => Date.parse(`${day.slice(0, 10)}T00:00:00Z`);

export const utcMidnight = (day: DayKey): Date => new Date(midnightMs(day));

export function ymdUtc(instant: Date | number): DayKey {
  const date = new Date(instant);
  if (Number.isNaN(date.getTime())) return '';
  return dayOfParts({
    year: date.getUTCFullYear(),
    month: date.getUTCMonth() + 1,
    dayOfMonth: date.getUTCDate(),
  });
}

export const addDays = (day: DayKey, days: number): DayKey =>
  ymdUtc(midnightMs(day) + days * DAY_MS);

/** Negative when `to` is the earlier day; 0 when either is unreadable. */
export const daysBetween = (from: DayKey, to: DayKey): number =>
  (midnightMs(to) - midnightMs(from)) / DAY_MS || 0;

/** The days from `start` through `end`, both counted; 0 or less for an empty range. */
export const dayCount = (start: DayKey, end: DayKey): number =>
  (midnightMs(end) - midnightMs(start)) / DAY_MS + 1 || 0;

/** Every day from `start` through `end`, oldest first. */
export function eachDay(start: DayKey, end: DayKey): DayKey[] {
  const first = midnightMs(start);
  const length = Math.max(0, dayCount(start, end));
  return Array.from({ length }, (_, index) => ymdUtc(first + index * DAY_MS));
}

export const earlierDay = (a: DayKey, b: DayKey): DayKey => (a < b ? a : b);
export const laterDay = (a: DayKey, b: DayKey): DayKey => (a > b ? a : b);

/** 1 is Monday, 7 is Sunday. */
export const isoWeekday = (day: DayKey): number => utcMidnight(day).getUTCDay() || 7;

export const isoMonday = (day: DayKey): DayKey => addDays(day, 1 - isoWeekday(day));

/** ISO 8601: a week belongs to the year that holds its Thursday. */
export function isoWeekNumber(day: DayKey): number {
  const thursday = addDays(day, 4 - isoWeekday(day));
  return Math.floor(daysBetween(`${thursday.slice(0, 4)}-01-01`, thursday) / 7) + 1;
}
