import type { StaffActivityResult } from '@shared/analytics/staff-reports';
import { groupBy } from '@shared/core/group-by';
import { sum } from '@shared/core/numbers';
import { addDays, eachDay } from '@shared/days/civil-day';
import { utcDayKey } from '@shared/text/format-date';
import { rankBy } from '@/lib/figures';

type ActivityRow = StaffActivityResult['rows'][number];

/** Local midnight that many days before `today`. */
export const rangeFromDays = (days: number, today: string): string =>
  new Date(`${addDays(today, -days)}T00:00`).toISOString();

export const secondsOf = (rows: readonly ActivityRow[]): number =>
  sum(rows.map((row) => row.total_seconds));

/** The time per value of one field, the longest first. Rows without a value are left out. */
export const timeBy = (
  rows: readonly ActivityRow[],
  field: 'user_id' | 'client_id' | 'feature_area' | 'bucket',
) =>
  rankBy(
    [...groupBy(rows, (row) => row[field])].flatMap(([id, own]) =>
      id ? { id, rows: own, seconds: secondsOf(own) } : [],
    ),
    ({ seconds }) => seconds,
  );

const BUCKET_DAYS = { day: 1, week: 7 };

/** The time per day or week, oldest first. One without any is there, too: a line would skip it. */
export function timeline(rows: readonly ActivityRow[], bucket: keyof typeof BUCKET_DAYS) {
  const secondsOn = new Map(
    timeBy(rows, 'bucket').map((each) => [utcDayKey(each.id), each.seconds]),
  );
  const starts = [...secondsOn.keys()].sort();
  return eachDay(starts[0] ?? '', starts.at(-1) ?? '')
    .filter((_, index) => index % BUCKET_DAYS[bucket] === 0)
    .map((day) => ({ day, seconds: secondsOn.get(day) ?? 0 }));
}
