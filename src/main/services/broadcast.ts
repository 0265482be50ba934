import { rendererSyncPayload, type SyncChangeSet } from '@shared/sdk/change-set';
import { logger } from '../logger';
import { desktop } from '../platform/current';

/** Sends one event to every live window. A window that fails never keeps the others waiting. */
export function broadcast(event: string, payload?: unknown): void {
  for (const { page } of desktop().windows.all()) {
    try {
      page.send(event, payload);
    } catch (error) {
      logger.error(`[Broadcast] Failed to send ${event}:`, error);
    }
  }
}

/** Tells every window, at once, what changed in a table. */
export function announceChanges(table: string, changes: SyncChangeSet): void {
  broadcast(`sync:changes:${table}`, rendererSyncPayload(table, changes));
}
