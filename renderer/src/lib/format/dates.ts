import { dateOnly } from '@shared/days/civil-day';
import { localDay } from '@shared/days/client-day';
import {
  type DateFormat,
  type DateShape,
  type DateValue,
  formatAs,
  resolve,
  todayLocalKey,
} from '@shared/text/format-date';
import { languageOf } from '@shared/text/language';
import { i18n } from '@/i18n';

export { DATE_LOCALE, formatDateTime, NOMINAL_TZ } from '@shared/text/format-date';
export { todayLocalKey };

/** 21.12.2026. A bare day shows as that day in every time zone. */
export const formatDate = formatAs('date');
/** 21.12. */
export const formatDayMonth = formatAs('dayMonth');

/** Digits are written the German way in both languages; names of days and months are words. */
const named =
  (shape: DateShape): DateFormat =>
  (...args) =>
    formatAs(shape, languageOf(i18n.language))(...args);

/** The German shape, and in English the day's name before a date. */
const withWeekday = (german: DateShape, name: DateShape, date: DateFormat): DateFormat => {
  const [inGerman, nameOf] = [formatAs(german), named(name)];
  return (value, fallback, timeZone) =>
    languageOf(i18n.language) === 'de' || !resolve(value)
      ? inGerman(value, fallback, timeZone)
      : `${nameOf(value, '', timeZone)}, ${date(value, '', timeZone)}`;
};

/** 21. Dez., Dec 21 */
export const formatDayShortMonth = named('dayShortMonth');
/** 21. Dez. 2026, Dec 21, 2026 */
export const formatShortMonthDate = named('shortMonthDate');
/** The day alone, and with its year once that is over: for what lies in the past. */
export function formatPastDay(value: DateValue, fallback?: string, now?: Date): string {
  const isThisYear = machineDayKey(value).slice(0, 4) === todayLocalKey(now).slice(0, 4);
  return (isThisYear ? formatDayShortMonth : formatShortMonthDate)(value, fallback);
}
/** Mo, Mon */
export const formatWeekday = named('weekday');
/** Mo., 21.12.; Mon, Dec 21 */
export const formatWeekdayDayMonth = withWeekday('weekdayDayMonth', 'weekday', formatDayShortMonth);
/** Mo., 21.12.2026; Mon, 21.12.2026 */
export const formatWeekdayDate = withWeekday('weekdayDate', 'weekday', formatDate);
/** Montag, 21.12.2026; Monday, 21.12.2026 */
export const formatLongWeekdayDate = withWeekday('longWeekdayDate', 'longWeekday', formatDate);
/** Dezember 2026, December 2026 */
export const formatMonthYear = named('monthYear');
/** 18:05 */
export const formatTime = formatAs('time');

/** The `YYYY-MM-DD` that a day or a timestamp begins with, whatever its time and zone. */
export const calendarDatePart: (value: string | null | undefined) => string | null = dateOnly;

/** For dates that are stored with a meaningless time, such as birthdays. */
export const formatCalendarDate = (value: string | null | undefined, fallback = '—'): string =>
  formatDate(calendarDatePart(value), fallback);

/** Midnight of a `YYYY-MM-DD` on this machine's calendar. */
export function parseDayKey(key: string | null | undefined): Date | null {
  const day = calendarDatePart(key);
  return day === key && day ? new Date(`${day}T00:00:00`) : null;
}

/** For what holds on a `YYYY-MM-DD`, too: its last moment on this machine's calendar, as it is stored. */
export function endOfDay(key: string): string | undefined {
  const day = parseDayKey(key);
  day?.setHours(23, 59, 59, 999);
  return day?.toISOString();
}

/** The `YYYY-MM-DD` on which an instant falls on this machine's calendar; empty for no instant. */
export const machineDayKey = (value: DateValue): string => localDay(value) ?? '';
