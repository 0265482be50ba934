import { i18n } from '@/i18n';
import { enumLabel } from '@/lib/enum-label';
import { formatDate, formatDayMonth, formatTime, machineDayKey, parseDayKey } from '@/lib/format';

const DAY_WORDS = [
  [-1, 'yesterday'],
  [0, 'today'],
  [1, 'tomorrow'],
] as const;

export function mealLabel(mealType: string | null | undefined): string {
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

function nearDayWord(date: string, now: Date): string | undefined {
  const dayAt = (offset: number) =>
    machineDayKey(new Date(now.getFullYear(), now.getMonth(), now.getDate() + offset));
  const near = DAY_WORDS.find(([offset]) => dayAt(offset) === date.slice(0, 10));
  return near && i18n.t(`notifications.day.${near[1]}`);
}

export const overrideDateLabel = (date: string, now = new Date()): string =>
  nearDayWord(date, now) ?? formatDate(parseDayKey(date));

/** The time for today's items, else the day. */
export function feedTimeLabel(timestampMs: number, now = new Date()): string {
  const at = new Date(timestampMs);
  const day = machineDayKey(at);
  if (day === machineDayKey(now)) return formatTime(at);
  const isThisYear = at.getFullYear() === now.getFullYear();
  return nearDayWord(day, now) ?? (isThisYear ? formatDayMonth(at) : formatDate(at));
}
