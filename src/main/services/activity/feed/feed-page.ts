/*
 * Builds one page of a client's activity feed by merging sources that are each sorted newest
 * first. The arguments become a request with bounds for instants and for days, the chosen sources
 * are opened with it, and their rows are drawn one at a time until the page is full. The bounds
 * only narrow what is read; the comparison with the cursor decides where the page begins. Facts
 * that need a second query are added at the end, for the rows of this page alone.
 */
import type {
  ActivityFeedRow,
  ActivityListArgs,
  ActivityListResult,
} from '@shared/activity/activity-feed';
import { clamp } from '@shared/core/numbers';
import { earlierDay } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { languageOf } from '@shared/text/language';
import { type ClientFrame, duringDays, secondOf } from '../client-frame';
import type { SessionRecords } from '../session-records';
import {
  compareSortKeys,
  decodeCursor,
  encodeCursor,
  inFeedOrder,
  type SortKey,
  sortKeyOf,
} from './cursor';
import { hydratePage } from './hydrate';
import { type FeedRequest, type FeedSource, throughEndOf } from './source';
import { FEED_SOURCES } from './sources';

const DEFAULT_PAGE_SIZE = 40;
const MAX_PAGE_SIZE = 200;

type FeedArgs = Omit<ActivityListArgs, 'clientUserId' | 'clientContractId'>;

/** Merges lazily: a source is read only as far as its rows are needed. */
function* mergeFeed(sources: readonly FeedSource[]): FeedSource {
  // Holds the next unread row of each source that isn't exhausted. The merge is right only if each
  // source yields in feed order.
  const heads = new Map<FeedSource, ActivityFeedRow>();
  const advance = (source: FeedSource) => {
    const { value } = source.next();
    if (value) heads.set(source, value);
    else heads.delete(source);
  };
  sources.forEach(advance);
  while (heads.size > 0) {
    const [source, row] = [...heads].reduce((a, b) => (inFeedOrder(a[1], b[1]) < 0 ? a : b));
    yield row;
    advance(source);
  }
}

/** Events with only a day end at the client's today; those with a time may be ahead of it. */
function boundsOf(client: ClientFrame, { from = null, to }: FeedArgs, cursor: SortKey | null) {
  const { today, timeZone } = client;
  // The calendar's last days have no following midnight that could be written as an instant.
  const range = duringDays(client, from, earlierDay(to ?? '9999', '9998-12-31'));
  // The earliest of these wins. The day of the cursor itself stays in, since more of its events
  // may follow.
  const lastDays = [today, to, cursor && todayInZone(timeZone, cursor.sort_ts)];
  // Reads the second of the cursor again to its end, because stored times may be more or less
  // precise than the cursor's. What was shown already is skipped later by its sort key.
  const afterCursor = cursor ? throughEndOf(secondOf(cursor.sort_ts)) : range.lt;
  return {
    instants: { gte: range.gte ?? '', lt: afterCursor < range.lt ? afterCursor : range.lt },
    firstDay: from ?? '',
    lastDay: lastDays.flatMap((day) => day ?? []).reduce(earlierDay),
  };
}

export function buildFeedPage(
  client: ClientFrame,
  args: FeedArgs,
  records: SessionRecords,
): ActivityListResult {
  // A missing limit, 0 or 0.5 gives 40, while -3 gives 1 and 500 gives 200.
  const pageSize = clamp(Math.floor(args.limit ?? 0) || DEFAULT_PAGE_SIZE, 1, MAX_PAGE_SIZE);
  const cursor = decodeCursor(args.cursor);
  // One row more than the page is needed to know whether another page follows.
  const request: FeedRequest = {
    ...client,
    ...boundsOf(client, args, cursor),
    language: languageOf(args.language ?? ''),
    chunkSize: pageSize + 1,
  };
  const sources = FEED_SOURCES.filter(([type]) => !args.types?.length || args.types.includes(type));

  const rows: ActivityFeedRow[] = [];
  let nextCursor: string | null = null;
  for (const row of mergeFeed(sources.map(([, open]) => open(request)))) {
    if (cursor && compareSortKeys(sortKeyOf(row), cursor) <= 0) continue;
    // Set only once the page is full, so this row is the one beyond it. A feed that ends exactly
    // with the page gets no cursor and no empty page after it.
    const last = rows[pageSize - 1];
    if (last) {
      nextCursor = encodeCursor(sortKeyOf(last));
      break;
    }
    rows.push(row);
  }
  return { rows: hydratePage(request, rows, records), nextCursor };
}
