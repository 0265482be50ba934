/*
 * Saves several row writes from a page as one unit: the list is checked as a whole, then handed to
 * writeTogether in a single call.
 */
import { type EntityRow, refusal } from '@shared/bridge/entity-access';
import { isRecord } from '@shared/core/guards';
import { z } from 'zod';
import { heavyTurn } from '../../heavy-turn';
import { sdkStorage } from '../../persistence/sdk-storage';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { writeTogether } from '../../sdk/write-together';
import { BaseIpcHandler } from '../base-ipc-handler';
import { unlabelled } from '../failure';
import type { RequestTable } from '../request-table';

/**
 * An entity passes only if refusal gives no objection to writing it, and an unknown key fails the
 * whole request.
 */
const entityWrite = z.strictObject({
  entity: z.string().refine((entity) => !refusal(entity, 'write')),
  operation: z.enum(['create', 'update', 'delete']),
  id: z.guid(),
  fields: z.custom<EntityRow>(isRecord),
});

export class WriteTogetherIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    writeTogether: {
      label: 'Could not save',
      args: z.tuple([z.array(entityWrite)]),
      async run([writes], { account }) {
        await heavyTurn();
        // Another account may have signed in during the wait, so this check must stay between it
        // and the write.
        account.assertSame();
        const rows = writeTogether(mainSdkService, sdkStorage, writes);
        await heavyTurn();
        return rows;
      },
      failure: unlabelled('[IPC] sync:write failed:'),
    },
  };
}
