import type { StaffActivityResult } from '@shared/analytics/staff-reports';
import { groupBy } from '@shared/core/group-by';
import { sum } from '@shared/core/numbers';
import { addDays } from '@shared/days/civil-day';
import { rankBy } from '@/features/dashboards/lib/figures';

type ActivityRow = StaffActivityResult['rows'][number];

/** From local midnight that many days before `today` until now. */
export const rangeFromDays = (days: number, today: string) => ({
  from: new Date(`${addDays(today, -days)}T00:00`).toISOString(),
  to: new Date().toISOString(),
});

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
