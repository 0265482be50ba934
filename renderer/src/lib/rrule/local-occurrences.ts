import { dtstartFromDay } from '@shared/rrule/nominal-day';
import { DATE_LOCALE, NOMINAL_TZ, todayLocalKey } from '@shared/text/format-date';

/** The day that this machine's calendar shows now. */
export const todayDtstart = (): Date => dtstartFromDay(todayLocalKey());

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
