import type { TableName } from '@shared/sdk/schema/tables';
import { logger } from '../../logger';
import { mainSdkService } from '../sdk/main-sdk-service';

/** Starts a sync of each table and doesn't wait: its changes make the windows query again. */
export function refreshInBackground(...tables: readonly TableName[]): void {
  const sync = async (table: TableName) => mainSdkService.getOfflineRepo(table).sync();
  for (const table of tables) {
    sync(table).catch((error) => logger.warn('[ChatDataIPC] Background sync failed:', error));
  }
}
