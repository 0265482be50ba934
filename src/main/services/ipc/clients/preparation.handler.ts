import { z } from 'zod';
import { prepareClient, refreshPreparedClient } from '../../clients/client-preparation';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

const preparation = z.object({
  company_id: z.guid(),
  email: z
    .string()
    .trim()
    .max(255, { abort: true })
    .regex(/^[^\s@]+@[^\s@]+\.[^\s@]+$/),
  first_name: z.string().max(100).optional(),
  last_name: z.string().max(100).optional(),
  title: z.string().max(200).optional(),
});

export class ClientPreparationIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    prepareClient: {
      label: 'Failed to prepare client',
      args: z.tuple([preparation]),
      run: ([input]) => prepareClient(input),
    },
    refreshPreparedClient: {
      label: 'Failed to refresh prepared client',
      args: z.tuple([z.guid(), z.guid(), z.guid()]),
      run: ([company_id, user_id, contract_id]) =>
        refreshPreparedClient({ company_id, user_id, contract_id }),
    },
  };
}
