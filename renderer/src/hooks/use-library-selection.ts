/*
 * Reads one template by id through a query keyed by user, company and role, so a change of any of
 * them reads anew.
 */
import { asRecord } from '@shared/core/guards';
import { ipc } from '@/lib/ipc';
import type { LibraryEntity } from '@/lib/library/library-kinds';
import { queryKeys } from '@/lib/query/keys';
import { useAuthStore } from '@/stores/auth-store';
import { useIpcQuery } from './use-ipc-query';

const KEPT_MS = 60_000;

/** Keeps a selected template at hand when the browsed page lacks it. Null for another company's. */
export function useLibrarySelection<E extends LibraryEntity>(
  table: E,
  id: string | null | undefined,
) {
  const { userId, companyId, role } = useAuthStore();
  return useIpcQuery(
    queryKeys.entity.librarySelection(table, userId, companyId, role, id),
    () => ipc.entity(table).get(id ?? ''),
    {
      enabled: Boolean(userId && companyId && id),
      gcTime: KEPT_MS,
      // A row whose `company_id` is null or absent passes as the current company's. With company
      // `c1`, a row of `c2` becomes null.
      select: (row) => ((asRecord(row).company_id ?? companyId) === companyId ? row : null),
    },
  );
}
