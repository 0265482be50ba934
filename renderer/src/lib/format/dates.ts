import { dateOnly } from '@shared/days/civil-day';
import { type DateValue, formatAs, resolve, todayLocalKey } from '@shared/text/format-date';

export { DATE_LOCALE, formatDateTime, NOMINAL_TZ } from '@shared/text/format-date';
export { todayLocalKey };

/** 21.12.2026. A bare day shows as that day in every time zone. */
export const formatDate = formatAs('date');
/** 21.12. */
export const formatDayMonth = formatAs('dayMonth');
export const formatDayShortMonth = formatAs('dayShortMonth');
export const formatShortMonthDate = formatAs('shortMonthDate');
/** Mo */
export const formatWeekday = formatAs('weekday');
/** Mo., 21.12. */
export const formatWeekdayDayMonth = formatAs('weekdayDayMonth');
/** Mo., 21.12.2026 */
export const formatWeekdayDate = formatAs('weekdayDate');
/** Montag, 21.12.2026 */
export const formatLongWeekdayDate = formatAs('longWeekdayDate');
/** Dezember 2026 */
export const formatMonthYear = formatAs('monthYear');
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

/** The `YYYY-MM-DD` on which an instant falls on this machine's calendar; empty for no instant. */
export function localDayKey(value: DateValue): string {
  const resolved = resolve(value);
  if (!resolved) return '';
  return resolved.zone ? resolved.at.toISOString().slice(0, 10) : todayLocalKey(resolved.at);
}
