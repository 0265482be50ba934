import { useState } from 'react';
import type { PageNavigationState } from './use-paged-read';

/**
 * Draws a list that is in memory one page at a time. A new `scope`, such as another search, goes
 * back to the first page; a refresh of the rows does not.
 */
export function useListPage<Row>(rows: readonly Row[], pageSize: number, scope = '') {
  const [position, setPosition] = useState({ scope, pageIndex: 0 });
  if (position.scope !== scope) setPosition({ scope, pageIndex: 0 });
  const lastPage = Math.max(0, Math.ceil(rows.length / pageSize) - 1);
  const pageIndex = Math.min(position.pageIndex, lastPage);
  const paging: PageNavigationState = {
    pageIndex,
    pageSize,
    total: rows.length,
    canPrevious: pageIndex > 0,
    canNext: pageIndex < lastPage,
    isFetching: false,
    setPageIndex: (page) => setPosition({ scope, pageIndex: Math.max(0, page) }),
  };
  return { shown: rows.slice(pageIndex * pageSize, (pageIndex + 1) * pageSize), paging };
}
