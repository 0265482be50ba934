/*
 * Reads all rows of one entity whose field equals an id, by handing a page reader to a shared loop
 * that collects the pages.
 */
import type { PageQuery } from '@shared/mirror/page-query';
import type { EntityName } from '@shared/sdk/entity-channels';
import type { EntityRows } from '@shared/sdk/table-row';
import { ipc, unwrap } from '@/lib/ipc';
import { readAllLibraryPages } from '@/lib/query/library-pages';

export type Id = string | null | undefined;

const PAGE_SIZE = 1000;

/** Every row of an entity that names `id` in `field`, however many pages that takes. */
export async function readRowsWhere<E extends EntityName>(
  entity: E,
  field: keyof EntityRows[E] & string,
  id: Id,
  order?: Pick<PageQuery, 'orderBy' | 'orderDir'>,
): Promise<readonly EntityRows[E][]> {
  // A null or undefined id is not refused here: the filter still goes out, so a caller decides
  // beforehand whether to read at all.
  const filters = [{ field, type: 'text', op: 'eq', value: id ?? '' }] as const;
  const readPage = async (offset: number, limit: number) =>
    unwrap(await ipc.entity(entity).getPageAdvanced({ ...order, filters, offset, limit }));
  return (await readAllLibraryPages(readPage, PAGE_SIZE)).items;
}
