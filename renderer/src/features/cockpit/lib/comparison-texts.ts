import type { MetricComparisonCard } from '@shared/activity/comparison-rail';
import type { ComparisonValue } from '@shared/analytics/comparison';
import type { ComparisonWindow } from '@shared/analytics/comparison-window';
import type { TFunction } from 'i18next';
import { formatDayRange, formatNumber } from '@/lib/period-captions';
import { emptyWindowText } from './timeframe-window';

/** Names both lengths when they differ, as two phases do: raw counts would mislead without them. */
export function windowCaption(window: ComparisonWindow, t: TFunction, locale: string): string {
  const { prevStart, prevEnd, length: days, prevLength: prevDays } = window;
  if (days <= 0) return t(emptyWindowText(window));
  if (!prevStart || !prevEnd || prevDays <= 0)
    return formatDayRange(window.start, window.end, locale);
  const namesYears = prevStart.slice(0, 4) !== window.end.slice(0, 4);
  const current = formatDayRange(window.start, window.end, locale, namesYears);
  const previous = formatDayRange(prevStart, prevEnd, locale, namesYears);
  const both = t('clients.cockpit.compare.vs', { current, previous });
  if (days === prevDays) return both;
  return `${both} · ${t('clients.cockpit.compare.dayCounts', { days, prevDays })}`;
}

/** The change per day of a sum across windows of unequal length; otherwise null. */
export function perDayLine(value: ComparisonValue, t: TFunction, locale: string): string | null {
  if (value.kind !== 'sum' || value.days === value.prevDays || value.perDayDelta === null) {
    return null;
  }
  const { days, prevDays, perDayDelta } = value;
  const delta = `${perDayDelta > 0 ? '+' : ''}${formatNumber(perDayDelta, locale, 2)}`;
  return t('clients.cockpit.compare.perDay', { delta, days, prevDays });
}

/** Each side is judged against the length of its own window. */
export const isSparselySampled = (
  { comparison: { daysWithData, prevDaysWithData }, series }: MetricComparisonCard,
  prevLength: number,
): boolean =>
  daysWithData < series.length || (prevDaysWithData > 0 && prevDaysWithData < prevLength);
