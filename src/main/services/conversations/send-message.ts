import { randomUUID } from 'node:crypto';
import { CHAT_STATUS_FAILED } from '@shared/chat/catalog';
import type { ChatForwardMedia, ChatMessage, ChatSendMedia } from '@shared/chat/records';
import { parseSetVideoReference } from '@shared/chat/set-video-reference';
import { logger } from '../../logger';
import { patchMessage, unsentMessage } from '../chat/chat-mirror';
import { markMessageFailed } from '../chat/outbox/dropped';
import type { OfflineMessageQueue } from '../chat/outbox/offline-message-queue';
import { listText, outgoingOf, queuedForm, rowOfSend } from '../chat/outbox/queue-row';
import { isTransientChatError } from '../chat/rest/chat-rest-error';
import { getChatRestService, type OutgoingMessage } from '../chat/rest/chat-rest-service';
import type { ServerMessage } from '../chat/rest/responses';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import { throughCuts } from '../sdk/through-cuts';
import type { Account } from './account';
import { inTurn } from './in-turn';
import { startOfNewest } from './message-order';
import { outboxOf } from './outbox-of';

export interface MessageDraft extends Omit<OutgoingMessage, 'id' | keyof ChatSendMedia> {
  /** Sending the same id again never makes a second message. */
  readonly id?: string;
  readonly media?: ChatSendMedia;
}

const chat = getChatRestService();

/** Never before the last message: a slow clock would put a reply above what it answers. */
function timeOfNext(conversation_id: string): string {
  const now = new Date().toISOString();
  const last = startOfNewest({ conversation_id }, 1) ?? '';
  return last > now ? last : now;
}

const localRow = ({ userId }: Account, draft: MessageDraft): ChatMessage =>
  unsentMessage({
    id: draft.id ?? randomUUID(),
    conversation_id: draft.conversationId,
    sender_id: userId,
    content: draft.content,
    temp_id: draft.tempId ?? null,
    reply_to_id: draft.replyToId ?? null,
    media_id: draft.media?.mediaId ?? null,
    media_url: draft.media?.mediaUrl ?? null,
    media_type: draft.media?.mediaType ?? null,
    media_thumbnail_url: draft.media?.mediaThumbnailUrl ?? null,
    waveform: listText(draft.waveform),
    mentioned_user_ids: listText(draft.mentionedUserIds),
    set_video_reference: draft.setVideoReference ?? null,
    created_at: timeOfNext(draft.conversationId),
  });

/** What the server decides about a message. */
function confirmation(stored: ServerMessage): Partial<ChatMessage> {
  const { status, created_at, updated_at, media_thumbnail_url } = stored;
  const set_video_reference = parseSetVideoReference(stored.set_video_reference);
  return {
    status: status ?? 'sent',
    updated_at: updated_at ?? new Date().toISOString(),
    ...(created_at && { created_at }),
    ...(media_thumbnail_url && { media_thumbnail_url }),
    ...(set_video_reference && { set_video_reference }),
  };
}

/** The outbox can't carry media. */
const isQueueable = (message: OutgoingMessage) => !message.mediaId && !message.mediaUrl;

/** What can't wait in the outbox. After a lost response the server knows the id the second time. */
const sendNow = (account: Account, message: OutgoingMessage): Promise<ServerMessage> =>
  throughCuts(() => {
    account.assertSame();
    return chat.sendMessage(message);
  });

/** Queues first: a row that says `sending` must have something that sends it. */
function queueSend(
  queue: OfflineMessageQueue,
  row: ChatMessage,
  message: OutgoingMessage,
): ChatMessage {
  if (!queue.getQueue().some(({ id }) => id === row.id)) queue.enqueue(queuedForm(message));
  return patchMessage(row, { status: 'sending', updated_at: new Date().toISOString() });
}

async function deliver(
  account: Account,
  queue: OfflineMessageQueue,
  row: ChatMessage,
  message: OutgoingMessage,
): Promise<ChatMessage> {
  let stored: ServerMessage;
  try {
    stored = await (isQueueable(message) ? chat.sendMessage(message) : sendNow(account, message));
  } catch (error) {
    account.assertSame();
    if (!isTransientChatError(error) || !isQueueable(message)) throw error;
    return queueSend(queue, row, message);
  }
  account.assertSame();
  queue.remove(row.id);
  // The server is within reach, so whatever else waits can follow.
  void queue.processQueue();
  return patchMessage(row, confirmation(stored));
}

const inSendOrder = <T>(account: Account, conversationId: string, work: () => Promise<T>) =>
  inTurn(`send:${account.userId}:${conversationId}`, work);

/** For a message that can't join the queue: it fails rather than overtake what is stuck there. */
async function sendEarlierFirst(
  account: Account,
  queue: OfflineMessageQueue,
  message: OutgoingMessage,
): Promise<void> {
  if (!queue.firstWaitingSend(message.conversationId)) return;
  await queue.processQueue();
  account.assertSame();
  if (queue.firstWaitingSend(message.conversationId))
    throw new Error('Earlier messages are still being sent');
}

/** A text is in the outbox before its request leaves, so nothing that ends the process can lose it. */
async function hold(account: Account, message: OutgoingMessage): Promise<void> {
  const queue = await outboxOf(account);
  queue.hold(rowOfSend(queuedForm(message)));
}

async function sendText(
  account: Account,
  row: ChatMessage,
  message: OutgoingMessage,
): Promise<ChatMessage> {
  const queue = await outboxOf(account);
  try {
    if (queue.firstWaitingSend(message.conversationId)) return queueSend(queue, row, message);
    return await deliver(account, queue, row, message);
  } catch (error) {
    if (account.isSame()) queue.remove(row.id);
    throw error;
  } finally {
    queue.release(row.id);
  }
}

async function sendMedia(
  account: Account,
  row: ChatMessage,
  message: OutgoingMessage,
): Promise<ChatMessage> {
  const queue = await outboxOf(account);
  await sendEarlierFirst(account, queue, message);
  return deliver(account, queue, row, message);
}

/** Returns the stored row: confirmed, or `sending` if it was queued. A failure stores nothing. */
export function sendMessage(account: Account, draft: MessageDraft): Promise<ChatMessage> {
  const row = localRow(account, draft);
  const message = outgoingOf(row);
  const isText = isQueueable(message);
  const held = isText ? hold(account, message) : Promise.resolve();
  // Its turn may come only later.
  held.catch(() => undefined);
  return inSendOrder(account, draft.conversationId, async () => {
    await held;
    return isText ? sendText(account, row, message) : sendMedia(account, row, message);
  });
}

/**
 * A queued send keeps its place until the outcome is known, so a crash can't lose it. Changes of
 * the message wait for that outcome: a delete that ran first would find nothing to delete.
 */
export function retryMessage(account: Account, id: string): Promise<ChatMessage> {
  return inTurn(`message:${id}`, async () => {
    const queue = await outboxOf(account);
    const row = mirrorReader.get('chat_messages', id);
    if (!row) throw new Error('Message not found');
    if (row.status !== CHAT_STATUS_FAILED && row.status !== 'sending')
      throw new Error('Message is not retryable');
    const queued = queue.getQueue().find((each) => each.id === id);
    const message = outgoingOf(row);
    if (queued && queue.firstWaitingSend(message.conversationId)?.id !== id) {
      void queue.processQueue();
      return row;
    }
    try {
      return await deliver(account, queue, row, message);
    } catch (error) {
      account.assertSame();
      queue.remove(id);
      markMessageFailed(id);
      throw error;
    }
  });
}

/** Sends a copy to each conversation in turn. One that fails is skipped, and never queued. */
export async function forwardMessage(
  account: Account,
  content: string,
  conversationIds: readonly string[],
  media?: ChatForwardMedia,
): Promise<ChatMessage[]> {
  const rows: ChatMessage[] = [];
  for (const conversationId of conversationIds) {
    if (!account.isSame()) break;
    const row = localRow(account, { conversationId, content, media, waveform: media?.waveform });
    if (!row.company_id) {
      logger.warn(
        '[ChatDataIPC] Skipping forward — conversation company context not found:',
        conversationId,
      );
      continue;
    }
    try {
      const message = outgoingOf(row);
      const stored = await inSendOrder(account, conversationId, async () => {
        await sendEarlierFirst(account, await outboxOf(account), message);
        return sendNow(account, message);
      });
      if (!account.isSame()) break;
      rows.push(patchMessage(row, confirmation(stored)));
    } catch (error) {
      logger.error('[ChatDataIPC] Failed to forward to conversation:', conversationId, error);
    }
  }
  if (rows.length === 0) throw new Error('Failed to forward message');
  return rows;
}
