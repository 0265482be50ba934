/*
 * Formats message times, date separators and list labels. Separators go by the local calendar
 * alone, while the list label first looks at the hours passed and only then at the calendar.
 */
import { DAY_MS } from '@shared/days/civil-day';
import { i18n } from '@/i18n';
import {
  formatLongWeekdayDate,
  formatPastDay,
  formatTime as formatTimeOfDay,
  formatWeekday,
} from '@/lib/format/dates';

/** Counts local calendar days, whatever their length. */
const dayNumber = (date: Date) =>
  Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / DAY_MS;

export const isSameLocalDay = (a: Date, b: Date) => dayNumber(a) === dayNumber(b);

export function shouldShowDateSeparator(
  current: string | undefined,
  previous: string | undefined,
): boolean {
  if (!current) return false;
  // The first message has no predecessor and so gets a separator.
  return !previous || !isSameLocalDay(new Date(current), new Date(previous));
}

export function formatDateSeparator(date: Date, now = new Date()): string {
  // A future date gives a negative count and is written out in full.
  const daysAgo = dayNumber(now) - dayNumber(date);
  if (daysAgo === 0) return i18n.t('common.today');
  return daysAgo === 1 ? i18n.t('chat.time.yesterday') : formatLongWeekdayDate(date, '');
}

export const formatMessageTime = (instant: string) => formatTimeOfDay(instant, '');

/** The short label of a list row. A clock that runs ahead gives a time of day, too. */
export function formatTime(instant: string | number, now = new Date()): string {
  const date = new Date(instant);
  // At 09:00, a message from 22:00 the evening before is 11 hours old and still shows its time.
  if (now.getTime() - date.getTime() < DAY_MS) return formatTimeOfDay(date, '');
  const daysAgo = dayNumber(now) - dayNumber(date);
  if (daysAgo <= 1) return i18n.t('chat.time.yesterday');
  // From seven days on, a weekday would be ambiguous: last Monday's message would read like
  // today's on a Monday.
  return daysAgo < 7 ? formatWeekday(date, '') : formatPastDay(date, '', now);
}
