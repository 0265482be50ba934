/*
 * Registers the channels that give pages the session's token, roles, sign-in state and tables. The
 * three table requests run through `answer`, which turns a result or an error into an envelope;
 * the others return bare values. Roles are read anew on each call, so a change of roles counts
 * without registering again.
 */
import { messageOr } from '@shared/core/failure-text';
import { asRecord } from '@shared/core/guards';
import { logger } from '../../logger';
import { desktop } from '../../platform/current';
import type { RequestSender } from '../../platform/desktop';
import { mainSdkService } from '../sdk/main-sdk-service';

const CHAT_PORT = '5174';

/** Chat windows load content of others; they never get hold of the session's token. */
function isChatWindow({ frameUrl }: RequestSender): boolean {
  if (!frameUrl) return false;
  try {
    const { port, pathname } = new URL(frameUrl);
    // Either sign is enough: port 5174 with any path, or a path below `/chat/` on any port.
    return port === CHAT_PORT || pathname.startsWith('/chat/');
  } catch {
    // `new URL` throws for text that is not a complete URL, so the same signs are searched for as
    // plain text.
    return frameUrl.includes(`:${CHAT_PORT}`) || frameUrl.includes('/chat/index.html');
  }
}

/**
 * Gets the client anew for each request and throws if there is none. Its callers run inside
 * `answer`, so the page receives that error as a failed response.
 */
function serverClient() {
  const sdk = mainSdkService.getSDK();
  if (!sdk) throw new Error('SDK not initialized');
  return sdk;
}

/** Runs a request whose answer is an envelope. */
async function answer<T extends object>(
  work: () => T | Promise<T>,
  { log, fallback }: { readonly log: string; readonly fallback: string },
) {
  try {
    // `work` is called inside the `try`, so an error thrown before it returns a promise is caught
    // like a rejected one.
    return { success: true, ...(await work()) };
  } catch (error) {
    logger.error(`[IPC] ${log} error:`, error);
    return { success: false, error: messageOr(error, fallback) };
  }
}

async function pullTable(table: string, options: unknown) {
  const sdk = serverClient();
  // Access is checked before the client is looked up, so a name outside the accessible tables is
  // reported as denied, even if no such table exists.
  if (!sdk.getAccessibleTables(mainSdkService.getUserRoles()).includes(table)) {
    throw new Error(`Access denied: table '${table}' is not accessible for current roles`);
  }
  const client = sdk.getTableClient(table);
  if (!client) throw new Error(`Unknown table: ${table}`);
  return { data: await client.sync(asRecord(options)) };
}

/** Direct access to the session's server client. Runs once in a process. */
export function registerSdkIpcHandlers(): void {
  logger.info('[IPC] Registering SDK IPC handlers');
  const { requests } = desktop();
  const roles = () => mainSdkService.getUserRoles();

  requests.handle('sdk:getToken', (sender) => {
    if (!isChatWindow(sender)) return mainSdkService.getAuthToken();
    logger.warn('[IPC] sdk:getToken blocked from chat window');
    return null;
  });
  requests.handle('sdk:getRoles', roles);
  requests.handle('sdk:isAuthenticated', () => mainSdkService.isAuthenticated());
  // The table name arrives unchecked. `String` turns a missing one into `'undefined'`, which then
  // has to pass the access check like any other name.
  requests.handle('sdk:sync', (_sender, table, options) =>
    answer(() => pullTable(String(table), options), { log: 'SDK sync', fallback: 'Sync failed' }),
  );
  requests.handle('sdk:getAccessibleTables', () =>
    answer(() => ({ tables: serverClient().getAccessibleTables(roles()) }), {
      log: 'Get accessible tables',
      fallback: 'Failed to get tables',
    }),
  );
  requests.handle('sdk:getCreatableTables', () =>
    answer(() => ({ tables: serverClient().getCreatableTables(roles()) }), {
      log: 'Get creatable tables',
      fallback: 'Failed to get tables',
    }),
  );
  logger.info('[IPC] SDK IPC handlers registered');
}
