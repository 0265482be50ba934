/** Chat rows as the screens show them. */

import { CHAT_MESSAGE_STATUSES, CHAT_STATUS_FAILED } from '@shared/chat/catalog';
import type {
  ChatMessage,
  ChatParticipant,
  ChatReaction,
  ChatReadReceipt,
} from '@shared/chat/records';
import { parseSetVideoReference, type SetVideoReference } from '@shared/chat/set-video-reference';
import {
  isFiniteNumber,
  isOneOf,
  isText,
  textOrNull,
  type UnknownRecord,
} from '@shared/core/guards';
import { jsonValue } from '@shared/core/json-column';

/**
 * A row's status is checked against this list in `toMessageItem`: the shared statuses plus the
 * failed one. `as const` keeps the literals, from which `MessageStatus` is derived.
 */
export const MESSAGE_STATUSES = [...CHAT_MESSAGE_STATUSES, CHAT_STATUS_FAILED] as const;
export type MessageStatus = (typeof MESSAGE_STATUSES)[number];

export const PARTICIPANT_ROLES = ['admin', 'member'] as const;
export type ParticipantRole = (typeof PARTICIPANT_ROLES)[number];

export interface ReactionItem {
  readonly emoji: string;
  readonly userId: string | null;
}

/**
 * Columns that a row may lack become null, but the ids, `content` and `createdAt` that are typed
 * as plain strings fall back to ''.
 */
export interface MessageItem {
  /** The temp id, while the message is only a pending bubble. */
  readonly id: string;
  readonly conversationId: string;
  readonly senderId: string | null;
  readonly senderName: string | null;
  readonly content: string;
  /** Null for a status that this build doesn't know. */
  readonly status: MessageStatus | null;
  readonly createdAt: string;
  readonly isEdited: boolean;
  readonly isPinned: boolean;
  readonly replyToId: string | null;
  readonly tempId: string | null;
  readonly mediaId: string | null;
  readonly mediaUrl: string | null;
  readonly mediaThumbnailUrl: string | null;
  readonly mediaType: string | null;
  /**
   * Null when the row holds no list. Entries that aren't finite numbers are dropped, so it can be
   * shorter than what was stored.
   */
  readonly waveform: readonly number[] | null;
  readonly reactions: readonly ReactionItem[];
  /**
   * Empty both when nobody is mentioned and when the row holds no list.
   */
  readonly mentionedUserIds: readonly string[];
  /** Pending bubbles only: the id that the stored message will have. */
  readonly clientMessageId?: string;
  readonly setVideoReference?: SetVideoReference | null;
}

export interface ParticipantItem {
  readonly id: string;
  readonly userId: string;
  readonly role: ParticipantRole;
  readonly isActive: boolean;
  readonly unreadCount: number;
  readonly name: string;
  readonly avatarUrl: string | null;
}

export interface ReadReceiptItem {
  readonly id: string;
  readonly messageId: string;
  readonly userId: string;
  readonly userName: string;
  readonly avatarUrl: string | null;
  /**
   * Empty when the receipt has no time.
   */
  readonly readAt: string;
}

export interface TypingUser {
  readonly userId: string;
  readonly conversationId: string;
  /** Sent by older servers; used only when there is no profile. */
  readonly legacyName: string | null;
}

/** Rows hold a list either as a value or as its JSON text. */
function listOf<T>(stored: unknown, isItem: (item: unknown) => item is T): T[] | null {
  const list = jsonValue(stored);
  // Items that fail the guard are dropped one by one instead of spoiling the list: [1, 'a', 2]
  // with `isFiniteNumber` gives [1, 2]. Anything but an array gives null, which lets the caller
  // choose its own fallback.
  return Array.isArray(list) ? list.filter(isItem) : null;
}

/**
 * Reads each field through a guard, because the row may be an untyped record. `reactions` may
 * cover many messages: only those with this row's id are kept. A sender name that is passed in
 * wins over the row's, even when it is null, since the default applies to undefined alone. The
 * flags need a real `true`; 1 or 'true' counts as false.
 */
export const toMessageItem = (
  row: ChatMessage | UnknownRecord,
  reactions: readonly ChatReaction[] = [],
  senderName = textOrNull(row.sender_name),
): MessageItem => ({
  id: textOrNull(row.id) ?? '',
  conversationId: textOrNull(row.conversation_id) ?? '',
  senderId: textOrNull(row.sender_id),
  senderName,
  content: textOrNull(row.content) ?? '',
  status: isOneOf(MESSAGE_STATUSES, row.status) ? row.status : null,
  createdAt: textOrNull(row.created_at) ?? '',
  isEdited: row.is_edited === true,
  isPinned: row.is_pinned === true,
  replyToId: textOrNull(row.reply_to_id),
  tempId: textOrNull(row.temp_id),
  mediaId: textOrNull(row.media_id),
  mediaUrl: textOrNull(row.media_url),
  mediaThumbnailUrl: textOrNull(row.media_thumbnail_url),
  mediaType: textOrNull(row.media_type),
  waveform: listOf(row.waveform, isFiniteNumber),
  reactions: reactions
    .filter(({ message_id }) => message_id === row.id)
    .map(({ emoji, user_id }) => ({ emoji: emoji ?? '', userId: user_id ?? null })),
  mentionedUserIds: listOf(row.mentioned_user_ids, isText) ?? [],
  setVideoReference: row.set_video_reference
    ? parseSetVideoReference(row.set_video_reference)
    : null,
});

/** A row of a change set. One that is only queued keeps its clock. */
export function toRealtimeMessageItem(row: UnknownRecord): MessageItem | null {
  // `toMessageItem` would fill these three with '', and a message without an id, a conversation or
  // a time can't be placed, so such a row gives null.
  if (![row.id, row.conversation_id, row.created_at].every(isText)) return null;
  // The status has to come after the spread to replace the one just read: anything but 'sending'
  // becomes 'sent', an unknown status included. No reactions are passed, so the item's list is
  // empty.
  return { ...toMessageItem(row), status: row.status === 'sending' ? 'sending' : 'sent' };
}

/**
 * The name and picture come from the caller. A role other than 'admin' counts as 'member', and
 * only an explicit false makes someone inactive: null or a missing value leaves them active.
 */
export const toParticipantItem = (
  row: ChatParticipant,
  name: string,
  avatarUrl: string | null,
): ParticipantItem => ({
  id: row.id,
  userId: row.user_id ?? '',
  role: row.role === 'admin' ? 'admin' : 'member',
  isActive: row.is_active !== false,
  unreadCount: row.unread_count ?? 0,
  name,
  avatarUrl,
});

export const toReadReceiptItem = (
  row: ChatReadReceipt,
  userName: string,
  avatarUrl: string | null,
): ReadReceiptItem => ({
  id: row.id,
  messageId: row.message_id,
  userId: row.user_id,
  userName,
  avatarUrl,
  readAt: row.read_at ?? '',
});
