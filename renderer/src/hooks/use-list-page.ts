import { useState } from 'react';
import type { PageNavigationState } from './use-paged-read';

/**
 * The page that is shown of `total` rows. A new `scope`, such as another search, goes back to the
 * first page; a refresh of the rows does not.
 */
export function usePagePosition(total: number, pageSize: number, scope = ''): PageNavigationState {
  const [position, setPosition] = useState({ scope, pageIndex: 0 });
  if (position.scope !== scope) setPosition({ scope, pageIndex: 0 });
  const lastPage = Math.max(0, Math.ceil(total / pageSize) - 1);
  const pageIndex = Math.min(position.pageIndex, lastPage);
  return {
    pageIndex,
    pageSize,
    total,
    canPrevious: pageIndex > 0,
    canNext: pageIndex < lastPage,
    isFetching: false,
    setPageIndex: (page) => setPosition({ scope, pageIndex: Math.max(0, page) }),
  };
}

/** Draws a list that is in memory one page at a time. */
export function useListPage<Row>(rows: readonly Row[], pageSize: number, scope = '') {
  const paging = usePagePosition(rows.length, pageSize, scope);
  const start = paging.pageIndex * pageSize;
  return { shown: rows.slice(start, start + pageSize), paging };
}
