import { type EntityRow, type EntityWrite, refusal } from '@shared/bridge/entity-access';
import { isRecord } from '@shared/core/guards';
import { tableOfEntity } from '@shared/sdk/entity-channels';
import { z } from 'zod';
import { heavyTurn } from '../../heavy-turn';
import { sdkStorage } from '../../persistence/sdk-storage';
import { ContractsApiError } from '../../sdk/contracts-api-error';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { commitTogether } from '../../sdk/offline/table-core';
import { BaseIpcHandler } from '../base-ipc-handler';
import { unlabelled } from '../failure';
import type { RequestTable } from '../request-table';

const entityWrite = z.strictObject({
  entity: z.string().refine((entity) => !refusal(entity, 'write')),
  operation: z.enum(['create', 'update', 'delete']),
  id: z.guid(),
  fields: z.custom<EntityRow>(isRecord),
});

function store({ entity, operation, id, fields }: EntityWrite): EntityRow {
  const { writes } = mainSdkService.getOfflineRepo(tableOfEntity(entity));
  if (operation === 'create') return writes.create({ ...fields, id });
  const row = operation === 'update' ? writes.update(id, fields) : writes.delete(id) && { id };
  if (!row) throw new ContractsApiError(`${entity} ${id} is gone`, 404);
  return row;
}

/** What a page does in several rows: each of them is stored, or none is. */
export class WriteTogetherIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    writeTogether: {
      label: 'Could not save',
      args: z.tuple([z.array(entityWrite)]),
      async run([writes], { account }) {
        await heavyTurn();
        account.assertSame();
        return commitTogether(sdkStorage, () => writes.map(store));
      },
      failure: unlabelled('[IPC] sync:write failed:'),
    },
  };
}
