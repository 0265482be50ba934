import { dtstartFromDay } from '@shared/rrule/nominal-day';
import { NOMINAL_TZ, todayLocalKey } from '@shared/text/format-date';
import { languageOf } from '@shared/text/language';
import { i18n } from '@/i18n';

/** The day that this machine's calendar shows now. */
export const todayDtstart = (): Date => dtstartFromDay(todayLocalKey());

/** The same day's midnight on this machine's calendar, for code that counts in local days. */
export const occurrenceToLocalDay = (day: Date): Date =>
  new Date(day.getUTCFullYear(), day.getUTCMonth(), day.getUTCDate());

const LABEL = { weekday: 'short', day: 'numeric', month: 'short' } as const;

/**
 * Fr., 11. Sept. or Fri, Sep 11, and the year when it is another one than this; or the fields that
 * are named.
 */
export function formatOccurrence(occurrence: Date, options?: Intl.DateTimeFormatOptions): string {
  const isThisYear = occurrence.getUTCFullYear() === todayDtstart().getUTCFullYear();
  const fields = options ?? (isThisYear ? LABEL : { ...LABEL, year: 'numeric' });
  const locale = languageOf(i18n.language);
  return new Intl.DateTimeFormat(locale, { ...fields, timeZone: NOMINAL_TZ }).format(occurrence);
}
