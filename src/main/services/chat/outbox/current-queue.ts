/** The process has one outbox at a time: that of the signed-in account. */
import { logger } from '../../../logger';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { OfflineMessageQueue } from './offline-message-queue';
import { deleteQueueKey, discardQueueFiles } from './queue-file';
import { keepInView } from './waiting-changes';

let current: OfflineMessageQueue | null = null;

/** Starts opening it on first use; wait for its `ready` before queueing. */
export function getOfflineMessageQueue(owner = mainSdkService.getUserId()): OfflineMessageQueue {
  if (owner && current?.owner !== owner) closeChatQueue();
  current ??= new OfflineMessageQueue(owner);
  return current;
}

/** Null while the outbox isn't open. Never opens, unlocks or drains it. */
export const peekOfflineMessageCount = (): number | null =>
  current?.diagnosticPendingCount() ?? null;

export async function drainChatQueue(): Promise<void> {
  const queue = current;
  await queue?.ready;
  await queue?.processQueue();
}

/** Called whenever messages have arrived from the server. */
export const keepQueuedChangesInView = (): void => keepInView(current?.waiting() ?? []);

export function closeChatQueue(): void {
  current?.close();
  current = null;
}

export async function clearChatOfflineQueueForLogout(): Promise<void> {
  // An opening that is still under way would bring the file and the key back.
  await current?.ready;
  try {
    current?.clear();
  } catch (error) {
    logger.warn('[OfflineQueue] Could not empty the queue on logout:', error);
  }
  closeChatQueue();
  try {
    discardQueueFiles();
  } finally {
    await deleteQueueKey();
  }
  logger.info('[OfflineQueue] Cleared for logout: rows, database file and encryption key');
}
