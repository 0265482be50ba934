/*
 * Words the parts of notifications that depend on language and date: meal names, titles of
 * overrides and labels of days. Both date labels try yesterday, today or tomorrow first and fall
 * back to a formatted date, except that the feed shows the time for today's items.
 */
import { addDays } from '@shared/days/civil-day';
import { i18n } from '@/i18n';
import { enumLabel } from '@/lib/enum-label';
import {
  formatDate,
  formatDayMonth,
  formatTime,
  machineDayKey,
  parseDayKey,
  todayLocalKey,
} from '@/lib/format';

const DAY_WORDS = [
  [-1, 'yesterday'],
  [0, 'today'],
  [1, 'tomorrow'],
] as const;

export function mealLabel(mealType: string | null | undefined): string {
  // Serves a missing meal type and also one that has no translation.
  const defaultValue = i18n.t('notifications.clientActivity.mealFallback');
  return mealType ? i18n.t(`nutrition.mealType.${mealType}`, { defaultValue }) : defaultValue;
}

/** A whole sentence for each mode, since German puts the verb elsewhere. */
export function overrideTitle(mode: string, client: string, feature: string): string {
  const names = { client, feature: enumLabel(i18n.t, 'calendarCategory', feature, feature) };
  if (mode === 'skip') return i18n.t('notifications.clientActivity.overrideSkip', names);
  if (mode === 'replace') return i18n.t('notifications.clientActivity.overrideReplace', names);
  return i18n.t('notifications.clientActivity.overrideNote', names);
}

/**
 * Compares only the first ten characters, so a day key and a longer text that starts with one both
 * work. If today is 2025-03-01, then 2025-02-28 matches the offset -1 and reads as yesterday.
 */
function nearDayWord(date: string, today: string): string | undefined {
  const near = DAY_WORDS.find(([offset]) => addDays(today, offset) === date.slice(0, 10));
  return near && i18n.t(`notifications.day.${near[1]}`);
}

export const overrideDateLabel = (date: string): string =>
  nearDayWord(date, todayLocalKey()) ?? formatDate(parseDayKey(date));

/** The time for today's items, else the day. */
export function feedTimeLabel(timestampMs: number): string {
  const today = todayLocalKey();
  const day = machineDayKey(timestampMs);
  if (day === today) return formatTime(timestampMs);
  const isThisYear = day.slice(0, 4) === today.slice(0, 4);
  // The near word goes before the check of the year: on 1 January, the day before reads as
  // yesterday and not as a date with its year.
  return nearDayWord(day, today) ?? (isThisYear ? formatDayMonth(day) : formatDate(day));
}
