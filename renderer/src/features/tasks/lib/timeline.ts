import { DAY_MS } from '@shared/days/civil-day';

const MIN_BAR_PERCENT = 2;

/** In percent of the window; null for a task without dates or outside the window. */
export function computeBarPosition(
  start: Date | null,
  end: Date | null,
  viewStart: Date,
  daysVisible: number,
) {
  const [from, to] = [start ?? end, end ?? start];
  if (!from || !to) return null;
  const percent = (date: Date) =>
    ((date.getTime() - viewStart.getTime()) / (daysVisible * DAY_MS)) * 100;
  const left = Math.max(0, percent(from));
  const right = Math.min(100, percent(to));
  return right < 0 || left >= 100 ? null : { left, width: Math.max(MIN_BAR_PERCENT, right - left) };
}

export const getWeekLabels = (start: Date, daysVisible: number, locale: string): string[] =>
  Array.from({ length: Math.ceil(daysVisible / 7) }, (_, week) =>
    new Date(start.getTime() + week * 7 * DAY_MS).toLocaleDateString(locale, {
      day: 'numeric',
      month: 'short',
      timeZone: 'UTC',
    }),
  );
