/*
 * Checks the input for preparing a client, or for refreshing one already prepared, and passes it
 * on to client-preparation.
 */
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

const preparedClient = z.object({
  company_id: z.guid(),
  user_id: z.guid(),
  contract_id: z.guid(),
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
      args: z.tuple([preparedClient]),
      run: ([input]) => refreshPreparedClient(input),
    },
  };
}
