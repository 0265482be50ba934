/*
 * Runs a list of writes inside one `commitTogether`, each through the offline repo of its entity's
 * table, and returns their rows in the order given.
 */
import type { EntityRow, EntityWrite } from '@shared/bridge/entity-access';
import { tableOfEntity } from '@shared/sdk/entity-channels';
import type { SdkStorageService } from '../persistence/sdk-storage';
import { ContractsApiError } from './contracts-api-error';
import type { MainSdkService } from './main-sdk-service';
import { commitTogether } from './offline/table-core';

/** Stores what one action writes in several rows: all of it, or nothing. */
export const writeTogether = (
  sdk: Pick<MainSdkService, 'getOfflineRepo'>,
  store: SdkStorageService,
  given: readonly EntityWrite[],
): readonly EntityRow[] =>
  commitTogether(store, () =>
    given.map(({ entity, operation, id, fields }) => {
      const { writes } = sdk.getOfflineRepo(tableOfEntity(entity));
      // The id comes last, so it wins over one among the fields.
      if (operation === 'create') return writes.create({ ...fields, id });
      // A deletion has no row to return, so an object with just the id takes its place.
      const row = operation === 'update' ? writes.update(id, fields) : writes.delete(id) && { id };
      if (!row) throw new ContractsApiError(`${entity} ${id} is gone`, 404);
      return row;
    }),
  );
