/*
 * Reads all rows of an entity that match a query, page by page through the main process.
 * `readAllLibraryPages` sets each offset and limit, which is why callers can't pass their own.
 */
import type { PageQuery } from '@shared/mirror/page-query';
import type { EntityName } from '@shared/sdk/entity-channels';
import type { EntityRows } from '@shared/sdk/table-row';
import { ipc, unwrap } from '@/lib/ipc';
import { readAllLibraryPages } from './library-pages';

/** Few round trips, yet no page that would hold up the main process. */
const PAGE_SIZE = 500;

export async function fetchAllEntityRows<E extends EntityName>(
  entity: E,
  query: Omit<PageQuery, 'offset' | 'limit'>,
): Promise<EntityRows[E][]> {
  // A refused page throws in `unwrap`, so it can't pass for an empty one.
  const { items } = await readAllLibraryPages(
    async (offset, limit) =>
      unwrap(await ipc.entity(entity).getPageAdvanced({ ...query, offset, limit })),
    PAGE_SIZE,
  );
  return items;
}
