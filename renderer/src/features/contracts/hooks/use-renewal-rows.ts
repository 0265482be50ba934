/*
 * Reads the contracts that end in a range, page by page, and hands out the read that fits the
 * chosen order and page.
 */
import { RENEWALS_PAGE_SIZE, type RenewalSort } from '@shared/contracts/renewal-rows';
import { useState } from 'react';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { usePagePosition } from '@/hooks/use-list-page';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';

const LATEST_FIRST: RenewalSort = { columnId: 'end_date', direction: 'desc' };

/** The first page asks the server; other pages and orders are cut from the same export. */
export function useRenewalRows(from: string, to: string) {
  const first = useIpcQuery(queryKeys.contracts.renewalRows(from, to), () =>
    ipc.contracts.getRenewalsPage({ from, to, sort: LATEST_FIRST, pageIndex: 0 }),
  );
  const [sort, setSort] = useState(LATEST_FIRST);
  const total = first.data?.figures.ended ?? 0;
  const paging = usePagePosition(total, RENEWALS_PAGE_SIZE, JSON.stringify([from, to, sort]));

  const exportId = first.data?.exportId;
  const request = { from, to, sort, pageIndex: paging.pageIndex, exportId };
  // By identity: an equal order that is set later goes through the second query.
  const isFirst = sort === LATEST_FIRST && paging.pageIndex === 0;
  const other = useIpcQuery(
    queryKeys.contracts.renewalsPage(request),
    () => ipc.contracts.getRenewalsPage(request),
    {
      enabled: exportId !== undefined && !isFirst,
      // While a page loads, the one before it stays on screen, but only if it comes from the same
      // export. After a change of range the first page stands in.
      placeholderData: (shown) => (shown?.exportId === exportId ? shown : first.data),
    },
  );
  return { read: isFirst || !exportId ? first : other, sort, setSort, paging };
}
