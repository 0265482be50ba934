/*
 * Serves the health summary of one client. The client id must have the form of a GUID, and
 * `storedOnly` may be left out; an overtaken read is reported as a cancellation, not as an error.
 */
import { z } from 'zod';
import { healthPanelService } from '../../analytics/health-panel-service';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';
import { readFailure } from './read-failure';

export class HealthPanelIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getClientHealthPanel: {
      label: 'Failed to load health summary',
      args: z.tuple([z.object({ clientId: z.guid(), storedOnly: z.boolean().optional() })]),
      run: ([request]) => healthPanelService.read(request),
      failure: readFailure('[HealthPanel] Read failed:'),
    },
  };
}
