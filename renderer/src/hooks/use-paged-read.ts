import type { IpcResponse } from '@shared/core/ipc-response';
import { clamp } from '@shared/core/numbers';
import { useEffect, useState } from 'react';
import type { QueryKey } from '@/lib/query/keys';
import { hashKey } from '@/lib/query/view-query';
import { useIpcQuery } from './use-ipc-query';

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

type PageRequest<Params> = Params & { readonly offset?: number; readonly limit?: number };

interface PagedRead<Params, Data> {
  readonly params: Params;
  /** Without one, every row is requested. */
  readonly pageSize: number | undefined;
  readonly enabled: boolean;
  readonly lifetime?: { readonly staleTime: number; readonly gcTime: number };
  /** Names the account, and ends with the request. */
  keyOf(request: PageRequest<Params>): QueryKey;
  read(request: PageRequest<Params>): Promise<IpcResponse<Data>>;
}

/** The same list for the same account. The key's last part is what was searched for. */
export const isSameReader = (a: QueryKey | undefined, b: QueryKey): boolean =>
  a !== undefined && hashKey(a.slice(0, -1)) === hashKey(b.slice(0, -1));

/**
 * A list that the main process cuts into pages. Another search begins at its first page again;
 * until it has loaded the former rows stay.
 */
export function usePagedRead<Params extends object, Data extends { readonly total: number }>({
  params,
  pageSize: wantedSize,
  enabled,
  lifetime,
  keyOf,
  read,
}: PagedRead<Params, Data>) {
  const pageSize = clamp(Math.trunc(wantedSize ?? MAX_PAGE_SIZE), 1, MAX_PAGE_SIZE);
  const requestOf = (page: number) =>
    wantedSize === undefined ? params : { ...params, offset: page * pageSize, limit: pageSize };

  // A position counts only in the list it was set in: a stale one would skip the first rows.
  const scope = hashKey(keyOf(requestOf(0)));
  const [position, setPosition] = useState({ scope, pageIndex: 0 });
  const pageIndex = position.scope === scope ? position.pageIndex : 0;
  // Forgotten, or clearing a search would return to the page that it was typed on.
  if (position.pageIndex !== pageIndex) setPosition({ scope, pageIndex });
  const setPageIndex = (page: number) =>
    setPosition({ scope, pageIndex: Math.max(0, Math.trunc(page)) });

  const request = requestOf(pageIndex);
  const key = keyOf(request);
  const query = useIpcQuery<Data>(key, () => read(request), {
    enabled,
    gcTime: OLD_PAGES_KEPT_MS,
    ...lifetime,
    placeholderData: (rows, former) => (isSameReader(former?.queryKey, key) ? rows : undefined),
  });

  const { data, isFetching, isPlaceholderData } = query;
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
  return { ...query, paging };
}
