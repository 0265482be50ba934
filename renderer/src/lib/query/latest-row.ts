import type { UnknownRecord } from '@shared/core/guards';
import { type EntityName, tableOfEntity } from '@shared/sdk/entity-channels';
import type { EntityRows } from '@shared/sdk/table-row';
import { ipc } from '@/lib/ipc';
import { unwrap } from '@/lib/ipc/unwrap';
import { mergeEdit } from '@/lib/merge-edit';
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

/**
 * Writes what a form has changed on top of what is stored by now; a row that is gone is left for the write
 * to refuse. Returns false if a colleague's words stand where others were wanted here.
 */
export async function writeEdit<E extends EntityName, Fields extends object>(
  entity: E,
  id: string,
  [own, base]: readonly [own: Fields, base: Fields | UnknownRecord],
  columnsOf: (row: EntityRows[E]) => Fields | UnknownRecord,
  update: (
    id: string,
    updates: Partial<NoInfer<Fields>>,
    lost?: Partial<NoInfer<Fields>>,
  ) => Promise<unknown>,
): Promise<boolean> {
  const row = await readLatestRow(entity, id);
  const edit = mergeEdit(tableOfEntity(entity), own, base, row ? columnsOf(row) : base);
  if (edit) await update(id, edit.updates, edit.lost);
  return !edit?.lost;
}
