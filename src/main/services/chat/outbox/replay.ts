import type { ChatMessage, ChatReaction } from '@shared/chat/records';
import { isText, textOrNull } from '@shared/core/guards';
import { DAY_MS } from '@shared/days/civil-day';
import { logger } from '../../../logger';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { isPassing } from '../../sdk/offline/server/failures';
import {
  forgetRows,
  liveReactions,
  mirrorReaction,
  patchMessage,
  storedMessage,
} from '../chat-mirror';
import { ChatRestError, chatErrorStatus } from '../rest/chat-rest-error';
import { getChatRestService } from '../rest/chat-rest-service';
import { messageIdOf, payloadOf, type QueueRow, sendOfRow, textsOf } from './queue-row';
import { chatSyncHooks } from './sync-hooks';

export interface ReplayContext {
  /** Throws once the outbox is closed or its owner has signed out. */
  assertCurrent(): void;
  /** Gives a queued removal of this reaction the server's id; returns whether there is one. */
  redirectRemoval(reactionId: string): boolean;
  /** Withdraws the queued edit of the message being sent if it has arrived with that text. */
  dropEdit(content: unknown): void;
}

const chat = getChatRestService();

/**
 * What was written for another day may no longer be true: its author decides whether it is sent. A long
 * weekend without a connection costs nobody a message.
 */
const SENT_UNASKED_MS = 5 * DAY_MS;

/** How often the server may fail on an operation before everything else is to pass it. */
const MOST_FAILURES = 5;

/** The server responds, and yet it fails again and again on this one. */
export const isStumblingBlock = async (row: QueueRow, error: unknown): Promise<boolean> =>
  row.retry_count >= MOST_FAILURES &&
  !isPassing(error) &&
  chat.getMessages(row.conversation_id).then(
    () => true,
    () => false,
  );

/** Sends one queued operation. A row that lacks what its request needs counts as done. */
export async function replayRow(row: QueueRow, context: ReplayContext): Promise<void> {
  const messageId = messageIdOf(row);
  if (!messageId) return;
  const { content, is_pinned, emoji, optimisticId, reactionId } = payloadOf(row);
  switch (row.op) {
    case 'send':
      return replaySend(row, context);
    case 'delete':
      return chat.deleteMessage(messageId);
    case 'edit':
      if (!isText(content)) return;
      await assertOwnText(row, messageId);
      context.assertCurrent();
      return chat.editMessage(messageId, content);
    case 'pin':
      return replayPin(row.conversation_id, messageId, is_pinned === true, context);
    case 'react':
      return isText(emoji)
        ? replayReaction(messageId, emoji, textOrNull(optimisticId), context)
        : undefined;
    case 'unreact':
      return isText(reactionId) && reactionId
        ? chat.removeReaction(messageId, reactionId)
        : undefined;
  }
}

/** Only the status: the rest comes with the server's own row, which may be a while without a broker. */
async function replaySend(row: QueueRow, context: ReplayContext): Promise<void> {
  if (Date.now() - row.timestamp > SENT_UNASKED_MS) {
    const nextDay = new Date(row.timestamp + DAY_MS).toISOString();
    // Only the outbox outlives a session that has expired meanwhile, which this request finds out.
    const { messages } = await chat.getMessages(row.conversation_id, nextDay);
    // One that arrived without a response is recognised when it is sent again.
    if (!messages.some(({ id }) => id === row.id))
      throw new ChatRestError('Waited for too long', 410);
  }
  const { status, content } = await chat.sendMessage(sendOfRow(row));
  context.assertCurrent();
  context.dropEdit(content);
  const message = storedMessage(row.id);
  if (message) patchMessage(message, { status: status ?? 'sent' });
}

async function readMessage(conversationId: string, id: string): Promise<ChatMessage | undefined> {
  const created = Date.parse(storedMessage(id)?.created_at ?? '');
  const justAfter = Number.isNaN(created) ? undefined : new Date(created + 1).toISOString();
  const { messages } = await chat.getMessages(conversationId, justAfter);
  return messages.find((each) => each.id === id);
}

/** What its author has written on the phone since then stays, and this is handed back. */
async function assertOwnText(edit: QueueRow, id: string): Promise<void> {
  const message = await readMessage(edit.conversation_id, id);
  if (message?.content && textsOf(edit)?.includes(message.content) === false)
    throw new ChatRestError('Edited again since', 409);
}

/** The server only toggles, and an earlier attempt may have got through. */
async function replayPin(
  conversationId: string,
  id: string,
  isPinned: boolean,
  context: ReplayContext,
): Promise<void> {
  const message =
    (await readMessage(conversationId, id)) ?? (await findFromNewest(conversationId, id, context));
  context.assertCurrent();
  if (Boolean(message.is_pinned) !== isPinned) await chat.togglePinMessage(id);
}

/** A message that was itself queued is younger on the server than the mirror knows yet. */
async function findFromNewest(
  conversationId: string,
  id: string,
  context: ReplayContext,
): Promise<ChatMessage> {
  let before: string | undefined;
  do {
    context.assertCurrent();
    const { messages, has_more } = await chat.getMessages(conversationId, before);
    const found = messages.find((each) => each.id === id);
    if (found) return found;
    const [oldest] = messages.flatMap(({ created_at }) => created_at ?? []).sort();
    before = has_more && oldest !== before ? oldest : undefined;
  } while (before);
  throw new ChatRestError('Message not found', 404);
}

async function replayReaction(
  messageId: string,
  emoji: string,
  optimisticId: string | null,
  context: ReplayContext,
): Promise<void> {
  const stored = await chat.addReaction(messageId, emoji).catch((error) => {
    if (chatErrorStatus(error) !== 409) throw error;
    context.assertCurrent();
    return existingReaction(messageId, emoji, optimisticId);
  });
  context.assertCurrent();
  const isUndone = stored && context.redirectRemoval(stored.id);
  try {
    if (optimisticId) forgetRows('chat_message_reactions', [optimisticId]);
    const now = new Date().toISOString();
    if (stored) mirrorReaction({ created_at: now, ...stored, deleted_at: isUndone ? now : null });
  } catch (error) {
    logger.error('[OfflineQueue] Failed to retire optimistic reaction row:', error);
  }
}

/** A 409 doesn't name the reaction, whose id a removal needs. */
async function existingReaction(
  messageId: string,
  emoji: string,
  optimisticId: string | null,
): Promise<ChatReaction | undefined> {
  const userId = mainSdkService.getUserId() ?? '';
  await chatSyncHooks
    .pull?.('chat_message_reactions')
    .catch((error) => logger.warn('[OfflineQueue] Could not pull reactions:', error));
  return liveReactions(messageId, userId, emoji).find(({ id }) => id !== optimisticId);
}
