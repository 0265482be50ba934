/** The days of a workout plan, as every list of them shows them. */
import { compareText } from '@shared/core/compare-text';
import { groupBy } from '@shared/core/group-by';
import { isText } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import type { RowFields } from '@shared/sdk/table-row';
import { formatCalendarDate } from '@/lib/format';

type DayFields = RowFields<'workouts', 'id' | 'day_index' | 'order_in_day' | 'specific_dates'>;

const firstDate = ({ specific_dates }: DayFields) => jsonList(specific_dates).find(isText);

/** The date of a day that takes place just once. */
export const onlyDate = (dates: unknown): string | null => {
  const [first, ...others] = jsonList(dates);
  return isText(first) && others.length === 0 ? formatCalendarDate(first) : null;
};

interface NamedDay {
  readonly name?: string | null;
  readonly specific_dates?: unknown;
}

/** The days' names. Those that a program repeats in every week are told apart by their date. */
export function dayLabels(days: readonly NamedDay[]): string[] {
  const sharing = groupBy(days, ({ name }) => name);
  return days.map(({ name, specific_dates }) => {
    const date = (sharing.get(name)?.length ?? 0) > 1 && onlyDate(specific_dates);
    return date ? `${name} · ${date}` : (name ?? '');
  });
}

/** A program repeats the same day in every week, each time with a date of its own. */
const byDayOrder = (a: DayFields, b: DayFields): number =>
  (a.day_index ?? 0) - (b.day_index ?? 0) ||
  (a.order_in_day ?? 0) - (b.order_in_day ?? 0) ||
  compareText(firstDate(a), firstDate(b));

export const inDayOrder = <Day extends DayFields>(days: readonly Day[]): Day[] =>
  [...days].sort(byDayOrder);
