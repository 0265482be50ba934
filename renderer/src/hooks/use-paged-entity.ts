import type { PageQuery } from '@shared/mirror/page-query';
import type { EntityName } from '@shared/sdk/entity-channels';
import { useEffect, useState } from 'react';
import { ipc } from '@/lib/ipc';
import { type QueryKey, queryKeys } from '@/lib/query/keys';
import { hashKey } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { useIpcQuery } from './use-ipc-query';

const DEFAULT_PAGE_SIZE = 50;
const MAX_PAGE_SIZE = 200;
const OLD_PAGES_KEPT_MS = 60_000;

/** What a page-navigation control shows and does. */
export interface PageNavigationState {
  readonly pageIndex: number;
  readonly pageSize: number;
  /** Rows of the whole result. */
  readonly total: number;
  readonly canPrevious: boolean;
  readonly canNext: boolean;
  /** This page is on its way; a shown one that is read again isn't. */
  readonly isFetching: boolean;
  setPageIndex(page: number): void;
}

export interface PagedEntityOptions {
  readonly enabled?: boolean;
  readonly pageSize?: number;
}

/** The same entity read by the same account; the last part of the key is the request. */
const isSameReader = (a: QueryKey | undefined, b: QueryKey): boolean =>
  a !== undefined && hashKey(a.slice(0, -1)) === hashKey(b.slice(0, -1));

/**
 * A list of any length, one page at a time: `const { data, paging } = usePagedEntity('tasks', {})`.
 * Another search begins at its first page again; until it is answered the former rows stay.
 */
export function usePagedEntity<E extends EntityName>(
  entity: E,
  params: Omit<PageQuery, 'offset' | 'limit'>,
  { enabled = true, pageSize: wantedSize = DEFAULT_PAGE_SIZE }: PagedEntityOptions = {},
) {
  const { userId, companyId, role } = useAuthStore();
  const pageSize = Math.min(Math.max(Math.trunc(wantedSize), 1), MAX_PAGE_SIZE);

  // A position counts only in the list it was set in: a stale one would skip the first rows.
  const scope = JSON.stringify([entity, userId, companyId, role, params, pageSize]);
  const [position, setPosition] = useState({ scope, pageIndex: 0 });
  const pageIndex = position.scope === scope ? position.pageIndex : 0;
  const setPageIndex = (page: number) =>
    setPosition({ scope, pageIndex: Math.max(0, Math.trunc(page)) });

  const request = { ...params, offset: pageIndex * pageSize, limit: pageSize };
  const key = queryKeys.entity.boundedPage(entity, userId, companyId, role, request);
  const read = useIpcQuery(key, () => ipc.entity(entity).getPageAdvanced(request), {
    enabled: enabled && Boolean(userId && companyId),
    gcTime: OLD_PAGES_KEPT_MS,
    placeholderData: (rows, query) => (isSameReader(query?.queryKey, key) ? rows : undefined),
  });

  const { data, isFetching, isPlaceholderData } = read;
  // A page that can't be read must not take the way back with it.
  const [known, setKnown] = useState({ scope, total: 0 });
  const total = data?.total ?? (known.scope === scope ? known.total : 0);
  if (data && !isPlaceholderData && (known.scope !== scope || known.total !== total)) {
    setKnown({ scope, total });
  }
  const lastPage = Math.max(0, Math.ceil(total / pageSize) - 1);
  const isBeyondEnd = data !== undefined && !isFetching && pageIndex > lastPage;
  useEffect(() => {
    // Its last row was deleted.
    if (isBeyondEnd) setPosition({ scope, pageIndex: lastPage });
  }, [isBeyondEnd, scope, lastPage]);

  const paging: PageNavigationState = {
    pageIndex,
    pageSize,
    total,
    canPrevious: pageIndex > 0,
    canNext: (pageIndex + 1) * pageSize < total,
    isFetching: isFetching && (data === undefined || isPlaceholderData),
    setPageIndex,
  };
  return { ...read, paging };
}
