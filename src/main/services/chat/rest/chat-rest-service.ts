/*
 * Turns typed calls into requests to the server's chat routes and checks what comes back. Methods
 * build a path, in most cases with `chatPath`, give the body the server's field names and pass
 * both to `request`, which relies on `chatRequest` for the token and the retry. A response whose
 * content matters is parsed, usually through `read` and a schema; otherwise `done` discards it.
 * Refusals have already become a ChatRestError by then, so these helpers see accepted responses.
 * The service keeps no state, and one shared instance is handed out.
 */
import type { Presence } from '@shared/bridge/members/chat';
import type {
  ChatBroadcastResult,
  ChatForwardMedia,
  ChatMessagePage,
  ChatParticipant,
  ChatReaction,
  ChatReadReceipt,
  ConversationChanges,
  PresencePrivacy,
} from '@shared/chat/records';
import type { SetVideoReference } from '@shared/chat/set-video-reference';
import { asRecord, isFiniteNumber, type UnknownRecord } from '@shared/core/guards';
import { type ApiEndpoint, ApiEndpoints } from '@shared/sdk/schema/endpoints';
import type { z } from 'zod';
import { logger } from '../../../logger';
import { jsonOf } from '../../sdk/server-call';
import { resolveEndpoint } from '../../server-address';
import { type ChatRequest, chatPath, chatRequest, idSegment } from './chat-request';
import { ChatRestError } from './chat-rest-error';
import {
  broadcastSchema,
  checked,
  conversationSchema,
  listOf,
  messageSchema,
  participantSchema,
  presenceSchema,
  privacySchema,
  reactionSchema,
  receiptSchema,
  type ServerConversation,
  type ServerMessage,
} from './responses';

/** For requests that a user sits and waits for. */
const WAITED_FOR_MS = 30_000;
/** Hundreds of messages. Giving up early would leave it open who has received one. */
const BROADCAST_MS = 300_000;

/**
 * Without `isGroup` the request is for a direct conversation, so the result may be one that
 * already existed.
 */
export interface NewConversation {
  readonly companyId: string;
  readonly participantIds: readonly string[];
  readonly title?: string;
  readonly isGroup?: boolean;
}

export interface OutgoingMessage extends ChatForwardMedia {
  /** Chosen here: the server stores an id once, so a send can safely be repeated. */
  readonly id: string;
  readonly conversationId: string;
  readonly content: string;
  /** The id of the window's pending bubble. */
  readonly tempId?: string;
  readonly replyToId?: string;
  readonly mentionedUserIds?: readonly string[];
  readonly setVideoReference?: SetVideoReference;
}

export interface OutgoingBroadcast {
  readonly clientBroadcastId: string;
  readonly deviceId?: string;
  readonly recipientUserIds: readonly string[];
  readonly bodyText?: string;
  readonly attachmentId?: string;
  readonly mentionedUserIds?: readonly string[];
}

/**
 * What a call may set beyond its method, path and failure text. Without `mayBeGone`, a 404 is a
 * failure like other refusals.
 */
type Extras = Pick<ChatRequest, 'body' | 'mayBeGone' | 'limitMs' | 'isRepeatable'>;

/**
 * `fallback` becomes the error's text when the server sends none, for example `Archive failed:
 * 500`.
 */
const request = (method: string, path: string, fallback: string, extras?: Extras) =>
  chatRequest({ method, path, fallback, ...extras });

/**
 * Takes the pending response, so a refusal rejects here before the schema is tried. A body that
 * doesn't fit the schema rejects with a fixed text.
 */
const read = async <T>(schema: z.ZodType<T>, response: Promise<Response>): Promise<T> =>
  checked(schema, await jsonOf(await response));

/** An unread body would hold on to its connection. */
const done = async (response: Promise<Response>): Promise<void> =>
  (await response).body?.cancel().catch(() => undefined);

/**
 * JSON.stringify leaves out undefined values, so an empty list removes its key from the body
 * instead of sending `[]`.
 */
const unlessEmpty = <T>(list: readonly T[] | undefined) => (list?.length ? list : undefined);

/**
 * Shared by reading and updating, which differ in the endpoint and in whether there is a body.
 * Both get the resulting setting back.
 */
async function presencePrivacyRequest({ method, path }: ApiEndpoint, body?: PresencePrivacy) {
  const failure = 'Presence privacy request failed';
  // A refusal is replaced by an error with a fixed text, so the status, code and message from the
  // server do not reach the caller. Other errors, such as a missing sign-in, pass through
  // unchanged.
  const response = await request(method, path, failure, { body }).catch((error) => {
    throw error instanceof ChatRestError ? new Error(failure) : error;
  });
  return checked(privacySchema, await jsonOf(response), 'Invalid presence privacy response');
}

/**
 * The server's chat interface. Messages are changed through it and never through the table push,
 * because only this interface records the events that the other devices render.
 */
export class ChatRestService {
  /** Returns the existing direct conversation of two users rather than a second one. */
  async createConversation(wanted: NewConversation): Promise<ServerConversation> {
    // An undefined title disappears from the JSON, while `is_group` is sent in any case, as false
    // when the caller left it out.
    const body = {
      company_id: wanted.companyId,
      participant_ids: wanted.participantIds,
      title: wanted.title,
      is_group: wanted.isGroup ?? false,
    };
    const extras = { body, limitMs: WAITED_FOR_MS };
    return read(
      conversationSchema,
      request('POST', chatPath`/conversations`, 'Create conversation failed', extras),
    );
  }

  async getConversation(id: string): Promise<ServerConversation> {
    return read(
      conversationSchema,
      request('GET', chatPath`/conversations/${id}`, 'Get conversation failed'),
    );
  }

  async listConversations(): Promise<ServerConversation[]> {
    return read(
      listOf('conversations', conversationSchema),
      request('GET', chatPath`/conversations`, 'List conversations failed'),
    );
  }

  /**
   * The changes are sent as given. Unlike in createConversation, no field is renamed here, so
   * ConversationChanges must already use the server's names.
   */
  async updateConversation(id: string, body: ConversationChanges): Promise<ServerConversation> {
    return read(
      conversationSchema,
      request('PUT', chatPath`/conversations/${id}`, 'Update conversation failed', { body }),
    );
  }

  async deleteConversation(id: string): Promise<void> {
    const path = chatPath`/conversations/${id}`;
    // With `mayBeGone` a 404 counts as success, so deleting a conversation that is already gone
    // resolves too.
    await done(request('DELETE', path, 'Delete conversation failed', { mayBeGone: true }));
  }

  async archiveConversation(id: string): Promise<void> {
    await done(request('POST', chatPath`/conversations/${id}/archive`, 'Archive failed'));
  }

  async unarchiveConversation(id: string): Promise<void> {
    await done(request('POST', chatPath`/conversations/${id}/unarchive`, 'Unarchive failed'));
  }

  async markConversationAsRead(id: string): Promise<void> {
    const path = chatPath`/conversations/${id}/read`;
    logger.debug('[ChatRestService] markConversationAsRead:', path);
    await done(request('POST', path, 'Mark as read failed'));
  }

  async getParticipants(id: string): Promise<ChatParticipant[]> {
    const path = chatPath`/conversations/${id}/participants`;
    return read(
      listOf('participants', participantSchema),
      request('GET', path, 'Get participants failed'),
    );
  }

  async addParticipant(id: string, userId: string): Promise<void> {
    const path = chatPath`/conversations/${id}/participants`;
    // A 404 rejects here, because it would mean that nobody was added; the removal below accepts
    // it.
    await done(request('POST', path, 'Add participant failed', { body: { user_id: userId } }));
  }

  /** With the user's own id, leaves the group. */
  async removeParticipant(id: string, userId: string): Promise<void> {
    // Each id is encoded on its own, so a slash in one of them cannot add a segment and change the
    // route.
    const path = chatPath`/conversations/${id}/participants/${userId}`;
    await done(request('DELETE', path, 'Remove participant failed', { mayBeGone: true }));
  }

  async promoteToAdmin(id: string, userId: string): Promise<void> {
    const path = chatPath`/conversations/${id}/participants/${userId}/promote`;
    await done(request('POST', path, 'Promote failed'));
  }

  async demoteFromAdmin(id: string, userId: string): Promise<void> {
    const path = chatPath`/conversations/${id}/participants/${userId}/demote`;
    await done(request('POST', path, 'Demote failed'));
  }

  async getMessages(conversationId: string, before?: string, limit = 50): Promise<ChatMessagePage> {
    // An absent or empty `before` adds no parameter. URLSearchParams encodes the value, so an `&`
    // in it cannot start another parameter.
    const query = new URLSearchParams({ limit: String(limit), ...(before && { before }) });
    const path = chatPath`/conversations/${conversationId}/messages`;
    // The raw body is kept, since `has_more` and `total` stand beside the list and `listOf`
    // returns the list alone.
    const body = await jsonOf(await request('GET', `${path}?${query}`, 'Get messages failed'));
    const messages = checked(listOf('messages', messageSchema), body);
    // A bare array says nothing about further pages, so a full page is taken as a sign of more.
    // With a limit of 50, 50 rows give true and 49 give false; if exactly 50 were left, the caller
    // finds out from the next, empty page.
    if (Array.isArray(body)) return { messages, has_more: body.length >= limit };
    // Anything but a literal true means no further page. `total` is left out altogether unless it
    // is a finite number, so callers must expect it to be missing.
    const { has_more, total } = asRecord(body);
    return { messages, has_more: has_more === true, ...(isFiniteNumber(total) && { total }) };
  }

  async sendMessage(message: OutgoingMessage): Promise<ServerMessage> {
    // Fields without a value vanish from the JSON, so a plain text message carries no media, reply
    // or mention keys.
    const body = {
      id: message.id,
      conversation_id: message.conversationId,
      content: message.content,
      temp_id: message.tempId,
      reply_to_id: message.replyToId,
      media_id: message.mediaId,
      media_url: message.mediaUrl,
      media_type: message.mediaType,
      waveform: unlessEmpty(message.waveform),
      set_video_reference: message.setVideoReference,
      mentioned_user_ids: unlessEmpty(message.mentionedUserIds),
    };
    // The one request in this class marked as repeatable. That rests on the id in the body: a
    // second sending names the same message, so a new id must not be made between attempts.
    const extras = { body, limitMs: WAITED_FOR_MS, isRepeatable: true };
    return read(messageSchema, request('POST', chatPath`/messages`, 'Send message failed', extras));
  }

  async editMessage(id: string, content: string): Promise<void> {
    // No `mayBeGone` here: a 404 on an edit means that the new text was not stored, so it has to
    // reject.
    const extras = { body: { content }, limitMs: WAITED_FOR_MS };
    await done(request('PUT', chatPath`/messages/${id}`, 'Edit message failed', extras));
  }

  async deleteMessage(id: string): Promise<void> {
    const path = chatPath`/messages/${id}`;
    const extras = { mayBeGone: true, limitMs: WAITED_FOR_MS };
    await done(request('DELETE', path, 'Delete message failed', extras));
  }

  /** Not safe to repeat. The response may or may not carry the resulting state. */
  async togglePinMessage(id: string): Promise<UnknownRecord> {
    // `isRepeatable` stays unset because a second toggle would undo the first.
    const extras = { limitMs: WAITED_FOR_MS };
    const path = chatPath`/messages/${id}/pin`;
    const response = await request('POST', path, 'Pin message failed', extras);
    // The server has accepted the toggle by now. A body that isn't JSON is therefore read as null
    // instead of rejecting, which would look like a failure and invite a repeat.
    return asRecord(await response.json().catch(() => null));
  }

  async markAsDelivered(id: string): Promise<void> {
    await done(request('POST', chatPath`/messages/${id}/delivered`, 'Mark as delivered failed'));
  }

  async getReadReceipts(id: string): Promise<ChatReadReceipt[]> {
    const path = chatPath`/messages/${id}/read-receipts`;
    return read(
      listOf('receipts', receiptSchema),
      request('GET', path, 'Get read receipts failed'),
    );
  }

  /** As stored; check it with `parseSetVideoReference`. */
  async getSetVideoReference(messageId: string): Promise<unknown> {
    const endpoint = ApiEndpoints.chatGetSetVideoReference;
    // This path isn't built with `chatPath`, so the id is checked and encoded by hand: `..`
    // throws, and `a/b` becomes `a%2Fb`.
    const path = resolveEndpoint(endpoint, { id: idSegment(messageId) });
    const extras = { limitMs: WAITED_FOR_MS };
    return jsonOf(await request(endpoint.method, path, 'Set video unavailable', extras));
  }

  /** Fails with 409 when the user has this reaction already. */
  async addReaction(messageId: string, emoji: string): Promise<ChatReaction> {
    const path = chatPath`/messages/${messageId}/reactions`;
    const extras = { body: { emoji }, limitMs: WAITED_FOR_MS };
    return read(reactionSchema, request('POST', path, 'Add reaction failed', extras));
  }

  async removeReaction(messageId: string, reactionId: string): Promise<void> {
    const path = chatPath`/messages/${messageId}/reactions/${reactionId}`;
    // A 404 is accepted, so removing a reaction that is already gone resolves.
    const extras = { mayBeGone: true, limitMs: WAITED_FOR_MS };
    await done(request('DELETE', path, 'Remove reaction failed', extras));
  }

  /** One direct message to each recipient; the server creates missing conversations. */
  async broadcast(broadcast: OutgoingBroadcast): Promise<ChatBroadcastResult> {
    // A missing device id is sent as an empty string, so that key is present in every broadcast.
    // An empty attachment id is treated the other way and leaves its key out.
    const body = {
      client_broadcast_id: broadcast.clientBroadcastId,
      device_id: broadcast.deviceId ?? '',
      recipient_user_ids: broadcast.recipientUserIds,
      body_text: broadcast.bodyText,
      attachment_id: broadcast.attachmentId || undefined,
      mentioned_user_ids: unlessEmpty(broadcast.mentionedUserIds),
    };
    // The outcome is given per recipient as `sent`, `skipped` or `failed`, so a resolved call
    // doesn't mean that everyone was reached.
    return read(
      broadcastSchema,
      request('POST', chatPath`/broadcast`, 'Broadcast failed', { body, limitMs: BROADCAST_MS }),
    );
  }

  /** Only a hint, so a refusal is not a failure. */
  async sendTypingIndicator(conversationId: string, action: 'start' | 'stop'): Promise<void> {
    const path = chatPath`/conversations/${conversationId}/typing`;
    try {
      await done(request('POST', path, 'Typing indicator failed', { body: { action } }));
    } catch (error) {
      // Errors other than a refusal, such as a missing sign-in, still reject, so callers have to
      // handle them.
      if (!(error instanceof ChatRestError)) throw error;
      logger.debug(`[ChatRest] Typing indicator failed: ${error.status}`);
    }
  }

  /**
   * Sends the same body as ChatPresenceService, but takes no signal, so a caller cannot cancel it
   * when the status changes.
   */
  async sendPresenceHeartbeat(status: Presence): Promise<void> {
    const body = { status, platform: 'desktop' };
    await done(request('POST', chatPath`/presence`, 'Presence heartbeat failed', { body }));
  }

  /** Those of the users who are online or away. */
  async getOnlineUserIds(userIds: readonly string[]): Promise<string[]> {
    // Nobody was asked about, so the answer is known without a request.
    if (userIds.length === 0) return [];
    // The ids travel as one parameter joined by commas, which URLSearchParams encodes: `a` and `b`
    // become `user_ids=a%2Cb`.
    const path = `${chatPath`/presence`}?${new URLSearchParams({ user_ids: userIds.join(',') })}`;
    const statuses = await read(
      listOf('statuses', presenceSchema),
      request('GET', path, 'Presence read failed'),
    );
    // Rows without a user id or with another status are dropped. The result follows the order of
    // the response, not that of `userIds`, and may be shorter.
    return statuses.flatMap(({ user_id, status }) =>
      user_id && (status === 'online' || status === 'away') ? [user_id] : [],
    );
  }

  getPresencePrivacy(): Promise<PresencePrivacy> {
    return presencePrivacyRequest(ApiEndpoints.chatGetPresencePrivacy);
  }

  async updatePresencePrivacy(presence_visibility: string): Promise<PresencePrivacy> {
    // Checked before the request, so an unknown visibility rejects without reaching the server.
    // The check also narrows the plain string to the type that the request needs.
    const body = checked(privacySchema, { presence_visibility }, 'Invalid presence visibility');
    return presencePrivacyRequest(ApiEndpoints.chatUpdatePresencePrivacy, body);
  }
}

/**
 * Can be shared because the class has no fields; the token is read anew for each attempt in
 * `chatRequest`.
 */
const service = new ChatRestService();

export const getChatRestService = (): ChatRestService => service;
