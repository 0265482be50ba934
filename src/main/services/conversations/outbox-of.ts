/*
 * Hands out the current outbox when it is ready.
 */
import { getOfflineMessageQueue } from '../chat/outbox/current-queue';
import type { OfflineMessageQueue } from '../chat/outbox/offline-message-queue';
import type { Account } from './account';

/** The account's outbox, once its opening has ended. */
export async function outboxOf(account: Account): Promise<OfflineMessageQueue> {
  account.assertSame();
  const queue = getOfflineMessageQueue();
  await queue.ready;
  // The account may have changed during the wait, and the queue would then not be its own.
  account.assertSame();
  return queue;
}
