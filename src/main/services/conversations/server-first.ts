import type { OfflineMessageQueue } from '../chat/outbox/offline-message-queue';
import { chatErrorStatus } from '../chat/rest/chat-rest-error';
import type { Account } from './account';

/**
 * Tries a change of a message on the server. Returns null if the caller has to queue it instead:
 * the server is out of reach, or the request would overtake one that waits in the outbox. A refusal
 * is thrown.
 */
export async function serverFirst<T>(
  account: Account,
  queue: OfflineMessageQueue,
  messageId: string,
  request: () => Promise<T>,
): Promise<{ readonly response: T } | null> {
  if (queue.holdsMessage(messageId)) return null;
  try {
    return { response: await request() };
  } catch (error) {
    if (chatErrorStatus(error) !== undefined) throw error;
    return null;
  } finally {
    account.assertSame();
  }
}
