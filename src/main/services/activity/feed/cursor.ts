/** The order of the feed, and a position in it. */
import { type ActivityFeedRow, EVENT_TYPES } from '@shared/activity/activity-feed';
import { compareText } from '@shared/core/compare-text';

const CURSOR_VERSION = 'v1';
const CURSOR = new RegExp(
  `^${CURSOR_VERSION}\\|(\\d{4}-\\d\\d-\\d\\dT[\\d:.]{12}Z)\\|(-?\\d+)\\|(.+)$`,
  's',
);

export interface SortKey {
  readonly sort_ts: string;
  readonly type_rank: number;
  readonly event_id: string;
}

export const sortKeyOf = ({ sort_ts, type, event_id }: ActivityFeedRow): SortKey => ({
  sort_ts,
  type_rank: EVENT_TYPES.indexOf(type),
  event_id,
});

/** Newest first. A total order, since event ids are unique. */
export const compareSortKeys = (a: SortKey, b: SortKey): number =>
  compareText(b.sort_ts, a.sort_ts) ||
  a.type_rank - b.type_rank ||
  compareText(a.event_id, b.event_id);

export const inFeedOrder = (a: ActivityFeedRow, b: ActivityFeedRow): number =>
  compareSortKeys(sortKeyOf(a), sortKeyOf(b));

export const encodeCursor = ({ sort_ts, type_rank, event_id }: SortKey): string =>
  Buffer.from([CURSOR_VERSION, sort_ts, type_rank, event_id].join('|')).toString('base64url');

/** Null for whatever isn't a cursor of this version. */
export function decodeCursor(text: string | null | undefined): SortKey | null {
  const [, sort_ts, rank, event_id] =
    CURSOR.exec(Buffer.from(text ?? '', 'base64url').toString()) ?? [];
  if (!sort_ts || !event_id || Number.isNaN(Date.parse(sort_ts))) return null;
  return { sort_ts, type_rank: Number(rank), event_id };
}
