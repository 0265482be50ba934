import { addDays } from '../days/civil-day';
import { aggregateValues, type ValuesByDay, valuesBetween, valuesByDay } from './day-values';
import type { MetricDayValue, MetricPoint, MetricRollingRangePoint } from './series';

const ROLLING_DAYS = 7;

const weekUpTo = (byDay: ValuesByDay, day: string): number[] =>
  valuesBetween(byDay, addDays(day, 1 - ROLLING_DAYS), day);

/** The mean of the seven days ending on each day; no point where all seven are empty. */
export const metricRollingAverage = (byDay: ValuesByDay, days: readonly string[]): MetricPoint[] =>
  days.flatMap((x) => {
    const value = aggregateValues(weekUpTo(byDay, x), 'mean');
    return value === null ? [] : { x, value };
  });

/** The envelope of the seven days ending on each day that has a value, oldest first. */
export function metricRollingRange(daily: readonly MetricDayValue[]): MetricRollingRangePoint[] {
  const byDay = valuesByDay(daily);
  return [...byDay.keys()].sort().flatMap((x) => {
    const week = weekUpTo(byDay, x);
    return week.length === 0 ? [] : { x, lower: Math.min(...week), upper: Math.max(...week) };
  });
}
