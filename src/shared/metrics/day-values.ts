import { mean, sum } from '../core/numbers';
import { eachDay } from '../days/civil-day';
import type { MetricDisplayProfile } from './display';
import type { MetricDayValue } from './series';

export type ValuesByDay = ReadonlyMap<string, number>;

/** A value that is not a finite number counts as missing. */
export const valuesByDay = (daily: readonly MetricDayValue[] = []): ValuesByDay =>
  new Map(
    daily.filter(({ value }) => Number.isFinite(value)).map(({ day, value }) => [day, value]),
  );

/** The values from `start` through `end`, oldest first. Missing days are skipped, not zeroed. */
export const valuesBetween = (byDay: ValuesByDay, start: string, end: string): number[] =>
  eachDay(start, end).flatMap((day) => byDay.get(day) ?? []);

/** Null without values. */
export function aggregateValues(
  values: readonly number[],
  how: MetricDisplayProfile['bucketAggregate'] | 'min',
): number | null {
  if (values.length === 0) return null;
  if (how === 'min' || how === 'max') return Math[how](...values);
  return how === 'sum' ? sum(values) : mean(values);
}
