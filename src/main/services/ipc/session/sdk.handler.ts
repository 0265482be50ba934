/*
 * Answers requests that go straight to the SDK client: sign-in state, roles, token, the sync of
 * one table and the lists of tables. Roles are read from the service again at each request, so a
 * change of roles counts at once. Table requests get their client through serverClient, which
 * throws when there is none, and the entry's failure handler turns that into the answer. The token
 * request answers null instead of an error.
 */
import { asRecord } from '@shared/core/guards';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { BaseIpcHandler } from '../base-ipc-handler';
import { unlabelled } from '../failure';
import type { RequestTable } from '../request-table';

const roles = () => mainSdkService.getUserRoles();

function serverClient() {
  const sdk = mainSdkService.getSDK();
  if (!sdk) throw new Error('SDK not initialized');
  return sdk;
}

/** Direct access to the session's server client. */
export class SdkIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    sdkIsAuthenticated: {
      label: 'Check authentication',
      open: true,
      run: () => mainSdkService.isAuthenticated(),
    },
    sdkGetRoles: { label: 'Get roles', open: true, run: roles },
    sdkGetToken: {
      label: 'Get token',
      run: () => mainSdkService.getAuthToken(),
      // Also what a page with foreign content gets, such as a chat window.
      failure: () => null,
    },
    sdkSync: {
      label: 'Sync failed',
      // A missing name becomes the text "undefined" and must then pass the access check like any
      // other name.
      args: ([table, options]) => [String(table), asRecord(options)],
      run: ([table, options]) => {
        const sdk = serverClient();
        // The roles are checked before a table client is asked for, so a refused table causes no
        // call to the server.
        if (!sdk.getAccessibleTables(roles()).includes(table)) {
          throw new Error(`Access denied: table '${table}' is not accessible for current roles`);
        }
        const client = sdk.getTableClient(table);
        if (!client) throw new Error(`Unknown table: ${table}`);
        return client.sync(options ?? {});
      },
      failure: unlabelled('[IPC] SDK sync error:'),
    },
    sdkGetAccessibleTables: {
      label: 'Failed to get tables',
      run: () => ({ success: true, tables: serverClient().getAccessibleTables(roles()) }),
      failure: unlabelled('[IPC] Get accessible tables error:'),
    },
    sdkGetCreatableTables: {
      label: 'Failed to get tables',
      run: () => ({ success: true, tables: serverClient().getCreatableTables(roles()) }),
      failure: unlabelled('[IPC] Get creatable tables error:'),
    },
  };
}
