/*
 * Reads an entity page by page until the list is complete, and throws if that fails or the account
 * changes midway. The hook puts the actor scope into the cache key and hands it to the reader,
 * which compares it with the current one around each request.
 */
import type { PagedResult, PageQuery } from '@shared/mirror/page-query';
import type { EntityName } from '@shared/sdk/entity-channels';
import type { EntityRows } from '@shared/sdk/table-row';
import { currentActorScope, useActorScope } from '@/hooks/use-actor-scope';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useQuery } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';

const PAGE_SIZE = 200;
/**
 * A list still incomplete at this size is rejected, not cut off.
 */
const MAX_ROWS = 10_000;

type Unpaged = Omit<PageQuery, 'offset' | 'limit'>;

/** Rejects instead of returning a partial list, or one that belongs to another account. */
async function readCompleteRows<E extends EntityName>(
  entity: E,
  query: Unpaged,
  scope: string,
): Promise<PagedResult<EntityRows[E]>> {
  const checkScope = () => {
    if (currentActorScope() !== scope) throw new Error('ACTOR_SCOPE_CHANGED');
  };
  const rows = new Map<unknown, EntityRows[E]>();
  while (rows.size < MAX_ROWS) {
    // Distinct rows set the offset: 450 rows are read at 0, 200 and 400.
    const offset = rows.size;
    checkScope();
    const reply = await ipc.entity(entity).getPageAdvanced({ ...query, offset, limit: PAGE_SIZE });
    // The account may have changed during the wait, so the page is checked again before it is
    // used.
    checkScope();
    const { items, total } = unwrap(reply);
    for (const row of items) rows.set(row.id, row);
    // A repeated row means that the list shifted between two pages.
    if (rows.size < offset + items.length) break;
    if (rows.size >= total) return { items: [...rows.values()], total: rows.size };
    // An empty page short of the total would otherwise repeat the same offset forever.
    if (items.length === 0) break;
  }
  throw new Error('INCOMPLETE_PLAN_LIST');
}

/** Every row that matches, refreshed with the entity. */
export function useCompletePlanRows<E extends EntityName>(
  entity: E,
  query: Unpaged,
  enabled = true,
) {
  const scope = useActorScope();
  const isAuthenticated = useAuthStore((state) => state.isAuthenticated);
  return useQuery({
    queryKey: queryKeys.entity.library(entity, { ...query, scope }, true),
    queryFn: () => readCompleteRows(entity, query, scope),
    enabled: enabled && isAuthenticated,
  });
}
