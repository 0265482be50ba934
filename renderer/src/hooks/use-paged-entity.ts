/*
 * Binds the general paged read to one entity of the signed-in account: it supplies the cache key
 * and the call over the bridge, and leaves position, totals and old rows to `usePagedRead`.
 */
import type { PageQuery } from '@shared/mirror/page-query';
import type { EntityName } from '@shared/sdk/entity-channels';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useAuthStore } from '@/stores/auth-store';
import { usePagedRead } from './use-paged-read';

export type { PageNavigationState } from './use-paged-read';

export interface PagedEntityOptions {
  readonly enabled?: boolean;
  /**
   * Held between 1 and 200 by `usePagedRead`.
   */
  readonly pageSize?: number;
}

/** A list of any length, one page at a time: `const { data, paging } = usePagedEntity('tasks', {})`. */
export function usePagedEntity<E extends EntityName>(
  entity: E,
  params: Omit<PageQuery, 'offset' | 'limit'>,
  { enabled = true, pageSize = 50 }: PagedEntityOptions = {},
) {
  // Without both ids nothing is read, whatever `enabled` says.
  const { userId, companyId, role } = useAuthStore();
  return usePagedRead({
    params,
    pageSize,
    enabled: enabled && Boolean(userId && companyId),
    // Account and role are in the key, so another account doesn't get these cached rows.
    keyOf: (request) => queryKeys.entity.boundedPage(entity, userId, companyId, role, request),
    read: (request) => ipc.entity(entity).getPageAdvanced(request),
  });
}
