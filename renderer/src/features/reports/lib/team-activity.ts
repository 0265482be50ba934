import type { StaffActivityResult } from '@shared/analytics/staff-reports';
import { groupBy } from '@shared/core/group-by';
import { sum } from '@shared/core/numbers';
import { rankBy } from '@/features/dashboards/lib/figures';

type ActivityRow = StaffActivityResult['rows'][number];

/** From local midnight that many days ago until now. */
export function rangeFromDays(days: number, now = new Date()) {
  const from = new Date(now.getFullYear(), now.getMonth(), now.getDate() - days);
  return { from: from.toISOString(), to: now.toISOString() };
}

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
