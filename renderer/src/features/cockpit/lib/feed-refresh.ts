import type { ActivityFeedRow, ActivityListResult } from '@shared/activity/activity-feed';
import { isSameList } from '@shared/core/same-list';
import { type InfiniteData, replaceEqualDeep } from '@/lib/query/view-query';

export const rowsOf = (pages: readonly ActivityListResult[] = []) =>
  pages.flatMap(({ rows }) => rows);

/**
 * Unchanged rows keep their identity by id, since by position one new row would renew all the
 * others. So does a page in which nothing has changed.
 */
export function reusingRows(page: ActivityListResult, known: readonly ActivityListResult[] = []) {
  const byId = new Map(rowsOf(known).map((row) => [row.event_id, row]));
  const rows = page.rows.map((row) => replaceEqualDeep(byId.get(row.event_id), row));
  const same = known.find(
    (former) => former.nextCursor === page.nextCursor && isSameList(former.rows, rows),
  );
  return same ?? { ...page, rows };
}

type Feed = InfiniteData<ActivityListResult>;

/** For pages that have gone through `reusingRows`. */
export const keepingSameFeed = (known: Feed | undefined, fresh: Feed): Feed =>
  known && isSameList(known.pages, fresh.pages) ? known : fresh;

/** A first page that was just read again, followed by the older rows that are still being read. */
export function withFreshStart(first: ActivityListResult, known: readonly ActivityFeedRow[]) {
  const last = first.rows.at(-1);
  if (!last || !first.nextCursor) return first.rows;
  const fresh = new Set(first.rows.map(({ event_id }) => event_id));
  const older = known.filter((row) => row.sort_ts <= last.sort_ts && !fresh.has(row.event_id));
  return [...first.rows, ...older];
}
