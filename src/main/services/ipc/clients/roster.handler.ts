/*
 * Serves the client roster: the optional query is checked for its types and handed to the roster
 * service.
 */
import { z } from 'zod';
import { clientRosterService } from '../../clients/client-roster-service';
import { BaseIpcHandler } from '../base-ipc-handler';
import { unlabelled } from '../failure';
import type { RequestTable } from '../request-table';

/**
 * Shared by offset and limit: either may be missing, but a string or NaN is refused with this
 * message.
 */
const position = z.number('Invalid roster page').optional();

const rosterQuery = z.object({
  search: z.string().optional(),
  onlyMine: z.boolean().optional(),
  offset: position,
  limit: position,
});

export class ClientRosterIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getClientRoster: {
      label: 'Failed to load client roster',
      args: z.tuple([rosterQuery.optional()]),
      run: ([query]) => clientRosterService.getRoster(query),
      failure: unlabelled('[IPC] clients:getRoster failed:'),
    },
  };
}
