import type { PageQuery } from '@shared/mirror/page-query';
import type { EntityName } from '@shared/sdk/entity-channels';
import type { EntityRows } from '@shared/sdk/table-row';
import { ipc, unwrap } from '@/lib/ipc';
import { readAllLibraryPages } from './library-pages';

export async function fetchAllEntityRows<E extends EntityName>(
  entity: E,
  query: Omit<PageQuery, 'offset' | 'limit'>,
  pageSize?: number,
): Promise<EntityRows[E][]> {
  const { items } = await readAllLibraryPages(
    async (offset, limit) =>
      unwrap(await ipc.entity(entity).getPageAdvanced({ ...query, offset, limit })),
    pageSize,
  );
  return items;
}
