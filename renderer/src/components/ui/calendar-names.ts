import { formatter, NOMINAL_TZ } from '@shared/text/format-date';
import { DAY_MS } from '@/lib/rrule/rrule-utils';

/** 5 January 1970, the first Monday of the calendar that machines count by. */
const A_MONDAY = 4 * DAY_MS;

/** "September 2026"; some languages begin it with a small letter. */
export function monthCaption(month: Date, locale?: string): string {
  const caption = formatter('monthYear', NOMINAL_TZ, locale).format(month);
  return caption.charAt(0).toLocaleUpperCase(locale) + caption.slice(1);
}

/** The names of the week's days, Monday first. */
export function weekdayNames(locale?: string, weekday: 'short' | 'long' = 'short'): string[] {
  const format = formatter(weekday === 'long' ? 'longWeekday' : 'weekday', NOMINAL_TZ, locale);
  return Array.from({ length: 7 }, (_, day) => format.format(A_MONDAY + day * DAY_MS));
}
