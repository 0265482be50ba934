/** A queued operation as it is stored, and as callers pass it. */

import { randomUUID } from 'node:crypto';
import type { ChatMessage, ChatSendMedia } from '@shared/chat/records';
import { parseSetVideoReference } from '@shared/chat/set-video-reference';
import {
  asRecord,
  isFiniteNumber,
  isText,
  parseJson,
  textOrNull,
  type UnknownRecord,
} from '@shared/core/guards';
import { jsonValue } from '@shared/core/json-column';
import { z } from 'zod';
import type { OutgoingMessage } from '../rest/chat-rest-service';

/**
 * A stored value that isn't text reads as null. Without the catch it would fail the parse of its
 * row, and `QueueTable` parses all the rows it selects as one array.
 */
const optionalText = z.string().nullable().catch(null);

/** Also reads the rows that a forced sign-out has kept. */
export const queueRowSchema = z.object({
  id: z.string(),
  op: z.string().min(1).catch('send'),
  conversation_id: z.string(),
  content: z.string().catch(''),
  /** A send's temporary id, or a mutation's key. Unique in the queue. */
  temp_id: z.string(),
  timestamp: z.union([z.number(), z.string().trim().min(1).transform(Number).pipe(z.number())]),
  retry_count: z.number().catch(0),
  reply_to_id: optionalText,
  mentioned_user_ids: optionalText,
  waveform: optionalText,
  payload: optionalText,
});

/**
 * The parsed side of the schema: `timestamp` is a number even where the row held text, so '1700'
 * becomes 1700. Text that gives NaN fails the parse, as does a missing id, conversation or key,
 * since none of these has a fallback.
 */
export type QueueRow = Readonly<z.output<typeof queueRowSchema>>;

/** Never has media. */
export interface QueuedChatMessage extends Omit<OutgoingMessage, keyof ChatSendMedia> {
  readonly tempId: string;
  readonly timestamp: number;
}

export interface QueuedChatMutation {
  readonly op: 'edit' | 'delete' | 'pin' | 'react' | 'unreact';
  readonly conversationId: string;
  readonly messageId: string;
  /**
   * Read back according to `op` in `replayRow`. An edit without text `content`, or an unreact
   * without a `reactionId`, counts as done and sends nothing; a pin whose `is_pinned` isn't true
   * means unpinning.
   */
  readonly payload: UnknownRecord;
}

/** Of several mutations with one key, only the latest is kept. */
export const mutationKey = (op: string, messageId: string, emoji?: unknown): string =>
  [op, messageId, ...(isText(emoji) ? [emoji] : [])].join(':');

export const listText = (list: readonly unknown[] | undefined): string | null =>
  list?.length ? JSON.stringify(list) : null;

/** A stored list may be JSON text or the list itself. */
function storedList<T>(stored: unknown, isItem: (item: unknown) => item is T): T[] | undefined {
  const list = jsonValue(stored);
  // The length is tested before the filter, so a list of nothing but unfit items gives [], not
  // undefined. `assertOwnText` tells the two apart: with undefined it lets the edit through, with
  // [] it refuses it if the message has content.
  return Array.isArray(list) && list.length > 0 ? list.filter(isItem) : undefined;
}

export const waveformOf = (stored: unknown): number[] | undefined =>
  storedList(stored, isFiniteNumber);

export const payloadOf = (row: QueueRow): UnknownRecord => asRecord(parseJson(row.payload ?? ''));

/** All that the message has read here since its first waiting change. Any of it may be the server's. */
export const textsOf = (row: QueueRow) => storedList(payloadOf(row).texts, isText);

export function messageIdOf(row: QueueRow): string | null {
  if (row.op === 'send') return row.id;
  const { id, messageId } = payloadOf(row);
  // No fallback to the key here: it may end in the emoji, and what follows the `op` in
  // 'react:m1:👍' is not a message id.
  if (row.op === 'react' || row.op === 'unreact') return textOrNull(messageId);
  // Joined again after the split, so that an id with colons survives: 'edit:a:b' gives 'a:b'.
  return textOrNull(id) ?? textOrNull(row.temp_id.split(':').slice(1).join(':'));
}

/** What is sent of a message that the mirror holds. */
export const outgoingOf = (message: ChatMessage): OutgoingMessage => ({
  id: message.id,
  conversationId: message.conversation_id ?? '',
  content: message.content ?? '',
  tempId: message.temp_id ?? undefined,
  replyToId: message.reply_to_id ?? undefined,
  mediaId: message.media_id ?? undefined,
  mediaUrl: message.media_url ?? undefined,
  mediaType: message.media_type ?? undefined,
  waveform: waveformOf(message.waveform),
  setVideoReference: parseSetVideoReference(message.set_video_reference) ?? undefined,
  mentionedUserIds: storedList(message.mentioned_user_ids, isText),
});

export const queuedForm = (
  message: OutgoingMessage,
  timestamp = Date.now(),
): QueuedChatMessage => ({
  ...message,
  tempId: message.tempId ?? message.id,
  timestamp,
});

/**
 * A video reference has no column of its own, so it travels in the payload, where `sendOfRow`
 * looks for it under the same name.
 */
export const rowOfSend = ({ setVideoReference, ...message }: QueuedChatMessage): QueueRow => ({
  id: message.id,
  op: 'send',
  conversation_id: message.conversationId,
  content: message.content,
  temp_id: message.tempId,
  timestamp: message.timestamp,
  retry_count: 0,
  reply_to_id: message.replyToId ?? null,
  mentioned_user_ids: listText(message.mentionedUserIds),
  waveform: listText(message.waveform),
  payload: setVideoReference ? JSON.stringify({ set_video_reference: setVideoReference }) : null,
});

export const sendOfRow = (row: QueueRow): QueuedChatMessage => ({
  id: row.id,
  conversationId: row.conversation_id,
  content: row.content,
  tempId: row.temp_id,
  timestamp: row.timestamp,
  replyToId: row.reply_to_id ?? undefined,
  mentionedUserIds: storedList(row.mentioned_user_ids, isText),
  waveform: waveformOf(row.waveform),
  setVideoReference: parseSetVideoReference(payloadOf(row).set_video_reference) ?? undefined,
});

/**
 * The row's id is new each time, but its key repeats: pinning and then unpinning m1 both give
 * 'pin:m1', so `QueueTable.replace` leaves just the second. `QueueTable.insert` would throw on it.
 */
export const rowOfMutation = (mutation: QueuedChatMutation): QueueRow => ({
  id: randomUUID(),
  op: mutation.op,
  conversation_id: mutation.conversationId,
  content: '',
  temp_id: mutationKey(mutation.op, mutation.messageId, mutation.payload.emoji),
  timestamp: Date.now(),
  retry_count: 0,
  reply_to_id: null,
  mentioned_user_ids: null,
  waveform: null,
  payload: JSON.stringify(mutation.payload),
});
