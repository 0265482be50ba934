/*
 * Sends creates, updates and deletes of one entity over IPC, tied to the account scope of the
 * render. Each passes through write, which checks the scope, sends, checks again and then
 * invalidates the entity's queries.
 */
import type { EntityName } from '@shared/sdk/entity-channels';
import type { EntityRows } from '@shared/sdk/table-row';
import { useQueryClient } from '@tanstack/react-query';
import { currentActorScope, useActorScope } from '@/hooks/use-actor-scope';
import { type EntityUpdates, ipc, unwrap } from '@/lib/ipc';
import { invalidateEntityQueries } from '@/lib/query/query-invalidation';

/**
 * Writes for the account that saw the screen. They reject on failure or after a change of account,
 * and resolve once the screens show them.
 */
export function useRowWrites<E extends EntityName>(entity: E) {
  const cache = useQueryClient();
  const scope = useActorScope();
  // Called inside the async write, so the error reaches callers as a rejection.
  function assertSameActor() {
    if (currentActorScope() !== scope) throw new Error('TASK_CONTEXT_CHANGED');
  }
  async function write<Result>(send: () => Promise<Result>): Promise<Result> {
    assertSameActor();
    const result = await send();
    // The row is already written by now. A change of account merely keeps the result and the
    // invalidation from going on.
    assertSameActor();
    await invalidateEntityQueries(cache, entity);
    return result;
  }
  type Fields = EntityUpdates<EntityRows[E]>;
  return {
    create: (fields: Fields) => write(async () => unwrap(await ipc.entity(entity).create(fields))),
    update: (id: string, fields: Fields) =>
      write(async () => unwrap(await ipc.entity(entity).update(id, fields))),
    remove: (id: string) => write(async () => unwrap(await ipc.entity(entity).delete(id))),
  };
}
