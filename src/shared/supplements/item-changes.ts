import { addDays, eachDay, earlierDay } from '../days/civil-day';
import type { Zone } from '../days/client-day';
import { isPastRow, pastRowId } from '../days/past-rows';
import type { TableRow } from '../sdk/table-row';
import { storedItemSpan } from './dose-slots';
import { supplementItemDueTest } from './schedule';

type Item = TableRow<'supplement_plan_items'>;

const DOSES = ['rrule_string', 'scheduled_times', 'specific_dates', 'amount', 'unit'] as const;

/** Whether an edit changes when doses are due, or how much each holds. */
export const changesDoses = (stored: Item, changes: Partial<Item>): boolean =>
  DOSES.some(
    (column) =>
      column in changes &&
      JSON.stringify(changes[column] || null) !== JSON.stringify(stored[column] || null),
  );

/**
 * The row that keeps the doses that were due before today, to be stored when an item's doses
 * change or it is deleted; null when there is no day before today, or its past is kept already.
 * `siblings` are all items of the plan.
 */
export function pastDosesToKeep(
  item: Item,
  plan: TableRow<'supplement_plans'>,
  siblings: readonly Item[],
  today: string,
  timeZone: Zone,
): Item | null {
  const yesterday = addDays(today, -1);
  const span = storedItemSpan(item, plan, siblings, { today, timeZone, terms: new Map() });
  if (isPastRow(item) || !span || span.from > yesterday) return null;
  const isDue = supplementItemDueTest(
    { rruleString: item.rrule_string, specificDates: item.specific_dates },
    span.anchor,
  );
  const days = eachDay(span.from, earlierDay(span.to, yesterday)).filter(isDue);
  return {
    ...item,
    id: pastRowId(item.id, yesterday),
    rrule_string: '',
    // Without any date it would be due every day, so it names one on which the plan doesn't bind.
    specific_dates: days.length > 0 ? days : [addDays(span.anchor, -1)],
  };
}
