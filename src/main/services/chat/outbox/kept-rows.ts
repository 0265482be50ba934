/** Carries the outbox over a forced sign-out, for the same account's next sign-in. */
import { logger } from '../../../logger';
import { type KeptRow, sdkStorage } from '../../persistence/sdk-storage';
import { getOfflineMessageQueue } from './current-queue';
import type { QueueRow } from './queue-row';

export const KEPT_CHAT_SOURCE = 'chat_offline_queue';

/** Opens the outbox if need be, since an earlier run may have left rows in it. */
export async function exportChatQueueForKeep(owner: string): Promise<QueueRow[]> {
  const queue = getOfflineMessageQueue(owner);
  await queue.ready;
  return queue.getQueue();
}

export async function keepChatQueue(owner: string): Promise<void> {
  const rows = await exportChatQueueForKeep(owner);
  // The kept outbox orders rows by id, which would shuffle those of one millisecond.
  const placed = rows.map((row, position) => ({ ...row, position }));
  const kept = sdkStorage.keepRowsFor(owner, KEPT_CHAT_SOURCE, placed);
  if (kept > 0)
    logger.info(
      `[Teardown] Kept ${kept} unsent chat operation(s) for the same account's next sign-in`,
    );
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
