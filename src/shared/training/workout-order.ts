/**
 * The days of a workout plan and their entries in the order of every list of them. Two colleagues may
 * add one each at the same place: the older comes first then, on every computer.
 */
import { compareText } from '../core/compare-text';
import { isText } from '../core/guards';
import { jsonList } from '../core/json-column';
import type { RowFields } from '../sdk/table-row';

type DayFields = RowFields<
  'workouts',
  'day_index' | 'order_in_day' | 'specific_dates' | 'created_at'
>;
type EntryFields = RowFields<'workout_exercises', 'order_index' | 'created_at'>;

const firstDate = ({ specific_dates }: DayFields) => jsonList(specific_dates).find(isText);

/** When a workout takes place that has just one date, as each of a program's has. */
export const onlyDay = (dates: unknown): string | null => {
  const [first, ...others] = jsonList(dates);
  return isText(first) && others.length === 0 ? first : null;
};

/** A program repeats the same day in every week, each time with a date of its own. */
const byDayOrder = (a: DayFields, b: DayFields): number =>
  (a.day_index ?? 0) - (b.day_index ?? 0) ||
  (a.order_in_day ?? 0) - (b.order_in_day ?? 0) ||
  compareText(firstDate(a), firstDate(b)) ||
  compareText(a.created_at, b.created_at);

export const inDayOrder = <Day extends DayFields>(days: readonly Day[]): Day[] =>
  [...days].sort(byDayOrder);

/** For a copy, whose rows are all of one age: days that share a number get places within it. */
export const daysInPlaces = <Day extends DayFields>(days: readonly Day[]): Day[] =>
  inDayOrder(days).map((day, place, all) => ({
    ...day,
    order_in_day: place - all.findIndex(({ day_index }) => day_index === day.day_index),
  }));

export const inEntryOrder = <Entry extends EntryFields>(entries: readonly Entry[]): Entry[] =>
  [...entries].sort(
    (a, b) =>
      (a.order_index ?? 0) - (b.order_index ?? 0) || compareText(a.created_at, b.created_at),
  );
