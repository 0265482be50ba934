/** Dates written for people, in a few named shapes: German unless the caller names a locale. */

import { twoDigits } from './clock-text';

export const DATE_LOCALE = 'de-DE';

/** Bare days are nominal: they show the same day on every machine. */
export const NOMINAL_TZ = 'UTC';
const BARE_DAY_RE = /^(\d{4})-(\d{2})-(\d{2})$/;
/** Whatever else has a number in it passes for a date as well: "week 12" is one in 2001. */
const DATE_TEXT_RE = /^\d{4}-\d{2}/;

const DAY = { day: '2-digit', month: '2-digit' } as const;
const DATE = { ...DAY, year: 'numeric' } as const;
const TIME = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' } as const;

const SHAPES = {
  date: DATE,
  dateTime: { ...DATE, ...TIME },
  time: TIME,
  weekdayDate: { weekday: 'short', ...DATE },
  longWeekdayDate: { weekday: 'long', ...DATE },
  dayMonth: DAY,
  weekdayDayMonth: { weekday: 'short', ...DAY },
  weekday: { weekday: 'short' },
  longWeekday: { weekday: 'long' },
  shortMonth: { month: 'short' },
  dayShortMonth: { day: 'numeric', month: 'short' },
  shortMonthDate: { day: 'numeric', month: 'short', year: 'numeric' },
  monthYear: { month: 'long', year: 'numeric' },
} as const satisfies Record<string, Intl.DateTimeFormatOptions>;

export type DateShape = keyof typeof SHAPES;

const cache = new Map<string, Intl.DateTimeFormat>();

function build(
  shape: DateShape,
  timeZone: string | undefined,
  locale: string,
): Intl.DateTimeFormat {
  try {
    return new Intl.DateTimeFormat(locale, { ...SHAPES[shape], timeZone });
  } catch {
    return new Intl.DateTimeFormat(locale, SHAPES[shape]);
  }
}

/** A shape's formatter, made once per zone and locale; an unknown zone counts as the machine's. */
export function formatter(
  shape: DateShape,
  timeZone?: string,
  locale = DATE_LOCALE,
): Intl.DateTimeFormat {
  const key = `${shape}|${timeZone ?? ''}|${locale}`;
  const known = cache.get(key) ?? build(shape, timeZone, locale);
  cache.set(key, known);
  return known;
}

/** A formatter keeps the machine's zone of the moment in which it was made. */
export const followMachineZone = (): void => cache.clear();

export type DateValue = string | number | Date | null | undefined;

/** The instant to format and the zone to format it in, or null when there is nothing to show. */
export function resolve(value: DateValue, timeZone?: string): { at: Date; zone?: string } | null {
  if (value === null || value === undefined) return null;
  if (typeof value === 'string' && !DATE_TEXT_RE.test(value)) return null;
  const day = typeof value === 'string' ? BARE_DAY_RE.exec(value) : null;
  const at = day ? new Date(`${day[0]}T00:00:00Z`) : new Date(value);
  if (Number.isNaN(at.getTime())) return null;
  if (!day) return timeZone === undefined ? { at } : { at, zone: timeZone };
  // A 30 February is read as an early March day.
  return at.getUTCDate() === Number(day[3]) ? { at, zone: NOMINAL_TZ } : null;
}

/** Writes a value in one shape; without a value, or with an unreadable one, the fallback. */
export type DateFormat = (value: DateValue, fallback?: string, timeZone?: string) => string;

export const formatAs =
  (shape: DateShape, locale?: string): DateFormat =>
  (value, fallback = '—', timeZone) => {
    const resolved = resolve(value, timeZone);
    return resolved ? formatter(shape, resolved.zone, locale).format(resolved.at) : fallback;
  };

export const formatDateTime = formatAs('dateTime');

/** Today's `YYYY-MM-DD` on this machine's calendar. */
export function todayLocalKey(now: Date = new Date()): string {
  return `${now.getFullYear()}-${twoDigits(now.getMonth() + 1)}-${twoDigits(now.getDate())}`;
}

/** The `YYYY-MM-DD` on which an instant falls in UTC. */
export function utcDayKey(value: string | number | Date): string {
  return new Date(value).toISOString().slice(0, 10);
}
