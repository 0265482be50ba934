import {
  addDays,
  dayCount,
  eachDay,
  earlierDay,
  isoMonday,
  isoWeekNumber,
  laterDay,
} from './civil-day';

export type PeriodGranularity = 'day' | 'week';

export interface SubPeriod {
  /** `d:` and the day, or `w:` and the week's Monday. */
  readonly key: string;
  readonly granularity: PeriodGranularity;
  readonly start: string;
  readonly end: string;
  readonly length: number;
  readonly isoWeek: number | null;
  readonly completeWeek: boolean;
}

const dayPeriod = (day: string): SubPeriod => ({
  key: `d:${day}`,
  granularity: 'day',
  start: day,
  end: day,
  length: 1,
  isoWeek: null,
  completeWeek: false,
});

function weekPeriod(monday: string, from: string, to: string): SubPeriod {
  const start = laterDay(monday, from);
  const end = earlierDay(addDays(monday, 6), to);
  const length = dayCount(start, end);
  return {
    key: `w:${monday}`,
    granularity: 'week',
    start,
    end,
    length,
    isoWeek: isoWeekNumber(monday),
    completeWeek: length === 7,
  };
}

/** Splits a range into days or ISO weeks, newest first. The weeks at either end may be partial. */
export function subPeriodsOf(
  start: string,
  end: string,
  granularity: PeriodGranularity,
): SubPeriod[] {
  const days = eachDay(start, end).reverse();
  if (granularity === 'day') return days.map(dayPeriod);
  return [...new Set(days.map(isoMonday))].map((monday) => weekPeriod(monday, start, end));
}
