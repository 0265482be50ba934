/*
 * Turns a view mode and a day into the rows of `YYYY-MM-DD` keys on screen, their first and last
 * day, and the day one step away.
 */
import { addDays, eachDay, isoMonday, utcMidnight, ymdUtc } from '@shared/days/civil-day';
import { buildMonthRows, shiftMonth } from '@/components/ui/day-picker-logic';
import type { DayRange } from './calendar-reads';

export const VIEW_MODES = ['month', 'week', 'day'] as const;
export type ViewMode = (typeof VIEW_MODES)[number];

export const chipLimitFor = (mode: ViewMode): number => (mode === 'week' ? 10 : 4);

/** The rows of day keys that show a day. */
export function gridRows(mode: ViewMode, day: string): string[][] {
  if (mode === 'month') return buildMonthRows(utcMidnight(day)).map((week) => week.map(ymdUtc));
  // In a week, Wednesday 2026-08-05 gives one row from Monday 2026-08-03 to Sunday 2026-08-09. A
  // single day is one row of one key.
  return [mode === 'week' ? eachDay(isoMonday(day), addDays(isoMonday(day), 6)) : [day]];
}

/** The first and last day of those rows. */
export function gridRange(mode: ViewMode, day: string): DayRange {
  const days = gridRows(mode, day).flat();
  return { from: days[0] ?? day, to: days.at(-1) ?? day };
}

export const stepDay = (mode: ViewMode, day: string, step: 1 | -1): string =>
  mode === 'month'
    ? ymdUtc(shiftMonth(utcMidnight(day), step))
    : addDays(day, mode === 'week' ? 7 * step : step);
