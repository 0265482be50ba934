import type { EntityAccessor, EntityRow } from '@shared/bridge/entity-access';
import type { EntityName } from '@shared/sdk/entity-channels';
import type { EntityRows } from '@shared/sdk/table-row';
import { IpcError } from './ipc-error';

export type EntityCrud<Row = EntityRow> = EntityAccessor<Row>;

/** The changed fields of a row. */
export type EntityUpdates<Row = EntityRow> = Partial<Row>;

/** The rows of one entity, typed by its columns: `ipc.entity('clientNotes').getPage()`. */
export function entity<Name extends EntityName>(name: Name): EntityCrud<EntityRows[Name]> {
  if (!window.api) {
    throw new IpcError(
      'The bridge object api is not available. Does this page run inside the desktop application?',
    );
  }
  return window.api.entity<EntityRows[Name]>(name);
}
