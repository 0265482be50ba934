/*
 * Adds and removes the user's reactions, trying the server first and then bringing the mirror in
 * line. Both directions pass through one guard that drops a repeated request and runs the rest in
 * order per message. The work inside a turn therefore sees what earlier turns left in the mirror,
 * and decides from that whether there is anything to do.
 */
import { randomUUID } from 'node:crypto';
import type { ChatReaction } from '@shared/chat/records';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { liveReactions, mirrorReaction, storedMessage } from '../chat/chat-mirror';
import type { OfflineMessageQueue } from '../chat/outbox/offline-message-queue';
import { payloadOf } from '../chat/outbox/queue-row';
import { chatErrorStatus } from '../chat/rest/chat-rest-error';
import { getChatRestService } from '../chat/rest/chat-rest-service';
import type { Account } from './account';
import { inTurn } from './in-turn';
import { outboxOf } from './outbox-of';
import { serverFirst } from './server-first';

const chat = getChatRestService();

type Verb = 'add' | 'remove';

/** The latest request under way for a user's reaction, by message and emoji. */
const reactionOpsInFlight = new Map<string, { readonly verb: Verb }>();

/** The second half of a double click returns null and does nothing. */
async function once<T>(
  verb: Verb,
  account: Account,
  messageId: string,
  emoji: string,
  work: (queue: OfflineMessageQueue) => Promise<T>,
): Promise<T | null> {
  const key = [account.userId, messageId, emoji].join(':');
  // Only the latest verb counts. A second add during an add is dropped, but in add, remove, add
  // the third goes ahead, because a remove is then the latest.
  if (reactionOpsInFlight.get(key)?.verb === verb) return null;
  const operation = { verb };
  reactionOpsInFlight.set(key, operation);
  try {
    // Retrying a message uses the same key, so a reaction waits until a retry under way has ended.
    return await inTurn(`message:${messageId}`, async () => work(await outboxOf(account)));
  } finally {
    // Compares the object, not the verb: an add that ends after a remove has begun must leave the
    // remove's entry in place.
    if (reactionOpsInFlight.get(key) === operation) reactionOpsInFlight.delete(key);
  }
}

const mutation = (op: 'react' | 'unreact', messageId: string, payload: UnknownRecord) => ({
  op,
  conversationId: storedMessage(messageId)?.conversation_id ?? '',
  messageId,
  payload: { messageId, ...payload },
});

/** Null when the server has the reaction already. */
export function addReaction(
  account: Account,
  messageId: string,
  emoji: string,
): Promise<ChatReaction | null> {
  return once('add', account, messageId, emoji, async (queue) => {
    const [existing] = liveReactions(messageId, account.userId, emoji);
    if (existing) return existing;
    // Goes into the queued mutation and also becomes the id of the mirrored row if the request has
    // to wait.
    const optimisticId = randomUUID();
    const addition = mutation('react', messageId, { emoji, optimisticId });
    const outcome = await serverFirst(account, queue, addition, () =>
      chat.addReaction(messageId, emoji).catch((error) => {
        // A 409 becomes an empty response, so the call ends with null and mirrors nothing. Other
        // errors are thrown on.
        if (chatErrorStatus(error) !== 409) throw error;
        return null;
      }),
    );
    const row = {
      message_id: messageId,
      user_id: account.userId,
      emoji,
      created_at: new Date().toISOString(),
      deleted_at: null,
    };
    // The response is spread last, so the server's values win over the local ones.
    if (outcome.isSent) return outcome.response && mirrorReaction({ ...row, ...outcome.response });

    // With its removal cancelled, the old reaction remains, and only its id can remove it later.
    const revivedId = outcome.cancelled && textOrNull(payloadOf(outcome.cancelled).reactionId);
    return mirrorReaction({ ...row, id: revivedId ?? optimisticId });
  });
}

export function removeReaction(account: Account, messageId: string, emoji: string): Promise<null> {
  return once('remove', account, messageId, emoji, async (queue) => {
    // There are two when a queued reaction got through unnoticed and a pull brought its row.
    for (const reaction of liveReactions(messageId, account.userId, emoji)) {
      const reactionId = reaction.id;
      const removal = mutation('unreact', messageId, { reactionId, emoji });
      await serverFirst(account, queue, removal, () => chat.removeReaction(messageId, reactionId));
      // Reached only once the request was sent or queued. If one reaction fails, those before it
      // stay removed and the rest are not tried.
      mirrorReaction({ ...reaction, deleted_at: new Date().toISOString() });
    }
    return null;
  });
}
