/*
 * Reads library metadata through a cached query that waits for a signed-in user with a company
 * and, for supplements, for at least one id.
 */
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useAuthStore } from '@/stores/auth-store';
import { useIpcQuery } from './use-ipc-query';

const KEPT_MS = 60_000;

/** The nutrition library's categories, or the item counts of some supplement templates. */
export function useLibraryMetadata(
  kind: 'nutrition' | 'supplement',
  ids: readonly string[] = [],
  enabled = true,
) {
  const { userId, companyId } = useAuthStore();
  // A sorted copy, so `['b', 'a']` and `['a', 'b']` share one cache entry and the caller's array
  // keeps its order.
  const sorted = ids.toSorted();
  const counted = kind === 'nutrition' ? 'nutritionTemplates' : 'supplementTemplateItems';
  return useIpcQuery(
    queryKeys.entity.libraryMetadata(counted, userId, companyId, sorted, kind),
    () => ipc.templateLibraries.metadata(kind === 'nutrition' ? { kind } : { kind, ids: sorted }),
    {
      enabled: enabled && Boolean(userId && companyId) && (kind === 'nutrition' || ids.length > 0),
      gcTime: KEPT_MS,
    },
  );
}
