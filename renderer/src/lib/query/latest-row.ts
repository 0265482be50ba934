import type { EntityName } from '@shared/sdk/entity-channels';
import { ipc } from '@/lib/ipc';
import { unwrap } from '@/lib/ipc/unwrap';
import { currentActorScope } from '@/stores/auth-store';

/**
 * A row as it is now, whatever a query has cached, or null. Rejects once another account than that
 * of `scope` is signed in.
 */
export async function readLatestRow<E extends EntityName>(
  entity: E,
  id: string,
  scope = currentActorScope(),
) {
  const row = unwrap(await ipc.entity(entity).get(id));
  if (currentActorScope() !== scope) throw new Error('ACTOR_SCOPE_CHANGED');
  return row;
}
