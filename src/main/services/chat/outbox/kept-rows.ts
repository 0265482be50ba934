/** Carries the outbox over a forced sign-out, for the same account's next sign-in. */
import { logger } from '../../../logger';
import { type KeptRow, sdkStorage } from '../../persistence/sdk-storage';
import {
  clearChatOfflineQueueForLogout,
  closeChatQueue,
  getOfflineMessageQueue,
} from './current-queue';

export const KEPT_CHAT_SOURCE = 'chat_offline_queue';

/** Opens the outbox if need be, since an earlier run may have left rows in it. */
async function keepChatQueue(owner: string): Promise<void> {
  const queue = getOfflineMessageQueue(owner);
  await queue.ready;
  if (queue.diagnosticPendingCount() === null) throw new Error('The queue could not be opened');
  // The kept outbox orders rows by id, which would shuffle those of one millisecond.
  const placed = queue.getQueue().map((row, position) => ({ ...row, position }));
  const kept = sdkStorage.keepRowsFor(owner, KEPT_CHAT_SOURCE, placed);
  if (kept < placed.length) throw new Error('The rows could not be stored');
  if (kept > 0)
    logger.info(
      `[Teardown] Kept ${kept} unsent chat operation(s) for the same account's next sign-in`,
    );
}

/**
 * Ends the outbox with its session. What can't be put aside, as on a full disk, stays in its file,
 * which serves nobody but its owner.
 */
export async function endChatQueue(keepFor: string | null): Promise<void> {
  try {
    if (keepFor) await keepChatQueue(keepFor);
  } catch (error) {
    closeChatQueue();
    throw error;
  }
  await clearChatOfflineQueueForLogout();
}

/** Never rejects. The rows stay kept until the outbox has stored them. */
export async function restoreKeptChat(kept: readonly KeptRow[]): Promise<void> {
  if (kept.length === 0) return;
  const rows = kept.map(({ row }) => row).sort((a, b) => Number(a.position) - Number(b.position));
  try {
    await getOfflineMessageQueue().adoptKeptRows(rows);
    sdkStorage.releaseKeptRows(kept);
  } catch (error) {
    logger.error(`[KeptOutbox] Could not restore ${kept.length} kept chat operation(s):`, error);
  }
}
