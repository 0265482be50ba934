import type { EntityName } from '@shared/sdk/entity-channels';
import type { EntityRows } from '@shared/sdk/table-row';
import { useQueryClient } from '@tanstack/react-query';
import { type EntityUpdates, ipc, unwrap } from '@/lib/ipc';
import { invalidateEntityQueries } from '@/lib/query/query-invalidation';

/** Writes that reject on failure and resolve once the screens show them. */
export function useRowWrites<E extends EntityName>(entity: E) {
  const cache = useQueryClient();
  const refresh = () => invalidateEntityQueries(cache, entity);
  type Fields = EntityUpdates<EntityRows[E]>;
  return {
    /** Updates the row with `id`. Without one, creates a row that also gets `initial`. */
    async save(id: string | undefined, fields: Fields, initial: Fields): Promise<void> {
      const rows = ipc.entity(entity);
      if (id) unwrap(await rows.update(id, fields));
      else unwrap(await rows.create({ ...fields, ...initial }));
      await refresh();
    },
    remove: (id: string) => ipc.entity(entity).delete(id).then(unwrap).then(refresh),
  };
}
