import type { PagedResult } from '@shared/mirror/page-query';

const LIBRARY_PAGE_SIZE = 200;

/** Loads a whole library, page after page. It is returned complete or not at all. */
export async function readAllLibraryPages<Row>(
  readPage: (offset: number, limit: number) => Promise<PagedResult<Row>>,
  limit = LIBRARY_PAGE_SIZE,
): Promise<PagedResult<Row>> {
  const items: Row[] = [];
  for (let offset = 0; ; offset += limit) {
    const page = await readPage(offset, limit);
    items.push(...page.items);
    if (items.length >= page.total) return { items, total: page.total };
    if (page.items.length === 0) throw new Error('The library changed while it was being read');
  }
}
