import type { EntityAccessor, EntityRow } from '@shared/entity-access';
import type { EntityName } from '@shared/sdk/entity-channels';
import { IpcError } from './ipc-error';

export type EntityCrud<Row = EntityRow> = EntityAccessor<Row>;

/** The changed fields of a row. */
export type EntityUpdates<Row = EntityRow> = Partial<Row>;

/** The rows of one entity: `ipc.entity<ClientNote>('clientNotes').getPage()`. */
export function entity<Row = EntityRow>(name: EntityName): EntityCrud<Row> {
  if (!window.api) {
    throw new IpcError(
      'The bridge object api is not available. Does this page run inside the desktop application?',
    );
  }
  return window.api.entity<Row>(name);
}
