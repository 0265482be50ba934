import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import { addDays, eachDay } from '@shared/days/civil-day';
import { lastKeptDay, lastKeptMoment } from '@shared/days/past-rows';
import { resolveDailyTargets } from '@shared/nutrition/plan-data';

const ASKED_FOR = [
  'calories',
  'activity_allowance_mode',
  'activity_allowance_percent',
  'amount',
  'unit',
  'rrule',
  'rrule_string',
  'schedule_kind',
  'weekdays',
  'weekly_target_count',
  'scheduled_times',
];

interface PastRow {
  readonly table: string;
  readonly row: UnknownRecord;
}

const endOf = ({ row }: PastRow): string => lastKeptMoment({ id: String(row.id) });

/** The targets of its last week, whose days may differ. */
function caloriesOf(past: PastRow): string {
  const { data, start_date } = past.row;
  const last = lastKeptDay(String(past.row.id)) ?? '';
  const targets = eachDay(addDays(last, -6), last).flatMap(
    (day) => resolveDailyTargets(data, day, textOrNull(start_date))?.calories ?? [],
  );
  return [...new Set(targets)].join('/');
}

function askedFor(past: PastRow): string {
  const row: UnknownRecord = { ...past.row, calories: caloriesOf(past) };
  const columns = ASKED_FOR.flatMap((column) => {
    // Lists travel as lists or as text in braces.
    const text = String(row[column] ?? '').replace(/["[\]{}]/g, '');
    return text ? `${column} ${text}` : [];
  });
  const { length: dates } = jsonList(row.specific_dates);
  return [...columns, ...(dates > 0 ? [`an ${dates} einzelnen Tagen`] : [])].join(', ');
}

/**
 * What plans, supplements and habits asked for before they were changed. Without it, an assistant
 * would hold the present amounts and schedules against the whole past.
 */
export const earlierForms = (pastRows: readonly PastRow[]): string[] =>
  [...pastRows]
    .sort((a, b) => endOf(a).localeCompare(endOf(b)))
    .flatMap((record) => {
      const text = askedFor(record);
      const name = `${record.table} „${record.row.name}“`;
      return text ? `${name} galt bis ${endOf(record)} so: ${text}.` : [];
    });
