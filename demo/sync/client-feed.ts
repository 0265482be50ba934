/*
 * Serves one page of the rows it is given, cut down to what changed after the cursor and belongs
 * to a client the caller may see. Filtering and sorting come before paging, so the limit counts
 * only visible rows.
 */
import { json, type Reply } from '../http/reply';
import type { Call } from '../http/routes';
import type { ServerParts } from '../route-family';
import type { Row } from '../tables/stored-table';
import { readCursor, takePage, writeCursor } from './cursor';

const DEFAULT_LIMIT = 1000;

/** One page of a feed that is read outside the mirror: the rows of the clients the caller sees. */
export function clientFeed(
  { database, access, pulls }: ServerParts,
  { request: { query }, caller }: Call,
  rows: Iterable<Row>,
): Reply {
  const maySee = access.reader(caller, 'profiles');
  const from = readCursor(query.get('cursor'));
  const remaining = [...rows]
    .filter(({ user_id, updated_at }) => {
      // Rows whose client has no live profile are left out.
      const client = database.live('profiles', user_id);
      return updated_at > from.instant && client !== undefined && maySee(client);
    })
    .sort((a, b) => (a.updated_at < b.updated_at ? -1 : 1));
  // A limit that is absent, 0 or not a number becomes 1000. The server's largest page caps the
  // result: 5000 asked with a largest page of 200 gives 200.
  const limit = Math.min(Number(query.get('limit')) || DEFAULT_LIMIT, pulls.settings.largestPage);
  const page = takePage(remaining, from, { limit, until: null, now: database.clock.instant() });
  const cursor = writeCursor(page.end);
  return json({ data: page.rows, cursor, next_cursor: cursor, has_more: page.hasMore });
}
