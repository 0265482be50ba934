import type { ActivityFeedRow, ActivityListResult } from '@shared/activity/activity-feed';
import { replaceEqualDeep } from '@/lib/query/view-query';

export const rowsOf = (pages: readonly ActivityListResult[] = []) =>
  pages.flatMap(({ rows }) => rows);

/** Unchanged rows keep their identity by id. By position, one new row would renew all the others. */
export function reusingRows(page: ActivityListResult, known: readonly ActivityFeedRow[]) {
  const byId = new Map(known.map((row) => [row.event_id, row]));
  return { ...page, rows: page.rows.map((row) => replaceEqualDeep(byId.get(row.event_id), row)) };
}

/** A first page that was just read again, followed by the older rows that are still being read. */
export function withFreshStart(first: ActivityListResult, known: readonly ActivityFeedRow[]) {
  const last = first.rows.at(-1);
  if (!last || !first.nextCursor) return first.rows;
  const fresh = new Set(first.rows.map(({ event_id }) => event_id));
  const older = known.filter((row) => row.sort_ts <= last.sort_ts && !fresh.has(row.event_id));
  return [...first.rows, ...older];
}
