import type { OfflineMessageQueue } from '../chat/outbox/offline-message-queue';
import { type QueuedChatMutation, type QueueRow, rowOfMutation } from '../chat/outbox/queue-row';
import { chatErrorStatus } from '../chat/rest/chat-rest-error';
import type { Account } from './account';

type Outcome<T> =
  | { readonly isSent: true; readonly response: T }
  /** It waits in the outbox, unless it and its opposite there have cancelled each other out. */
  | { readonly isSent: false; readonly cancelled?: QueueRow | undefined };

/**
 * Tries a change of a message on the server. It is in the outbox before its request leaves, and
 * stays there if the server is out of reach, or if it would overtake what waits there already. A
 * refusal is thrown.
 */
export async function serverFirst<T>(
  account: Account,
  queue: OfflineMessageQueue,
  mutation: QueuedChatMutation,
  request: () => Promise<T>,
): Promise<Outcome<T>> {
  const isQueued = () => queue.holdsMessage(mutation.messageId);
  const enqueue = () => ({ isSent: false, cancelled: queue.enqueueMutation(mutation) }) as const;
  if (isQueued()) return enqueue();
  const row = rowOfMutation(mutation);
  queue.hold(row);
  let isAnswered = true;
  try {
    return { isSent: true, response: await request() };
  } catch (error) {
    isAnswered = chatErrorStatus(error) !== undefined;
    if (isAnswered) throw error;
    account.assertSame();
    return isQueued() ? { isSent: false } : enqueue();
  } finally {
    if (isAnswered) queue.remove(row.id);
    queue.release(row.id);
    account.assertSame();
  }
}
