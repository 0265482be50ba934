/*
 * Loads and saves a client's feature settings on the server. Both requests share one path and the
 * same kind of failure handling, and a save also has a broadcast to tell listeners of the change.
 */
import { z } from 'zod';
import { broadcast } from '../../broadcast';
import { fetchRecord } from '../../sdk/call-endpoint';
import { writeAndAnnounce } from '../announce';
import { pathId } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';
import { relayFailure, statusOnly } from '../server-failure';

const SETTINGS = '/api/v2/staff/clients/:clientId/feature-settings';

/** Which features of their app a client sees. */
export class ClientFeatureSettingsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getClientFeatureSettings: {
      label: 'Load feature settings',
      args: z.tuple([pathId]),
      run: ([clientId]) => fetchRecord(`GET ${SETTINGS}`, { params: { clientId } }),
      failure: relayFailure('clientFeatureSettings:get', statusOnly),
    },
    updateClientFeatureSettings: {
      label: 'Save feature settings',
      args: z.tuple([pathId, z.record(z.string(), z.boolean())]),
      // The write and the broadcast are passed as functions, which leaves it to writeAndAnnounce
      // when to run each. The event takes companyId from that helper and not from the request, and
      // it names the client without the new settings.
      run: ([clientId, body], context) =>
        writeAndAnnounce(
          context,
          () => fetchRecord(`PUT ${SETTINGS}`, { params: { clientId }, body }),
          ({ companyId }) => broadcast('onClientFeatureSettingsChanged', { clientId, companyId }),
        ),
      failure: relayFailure('clientFeatureSettings:update', statusOnly),
    },
  };
}
