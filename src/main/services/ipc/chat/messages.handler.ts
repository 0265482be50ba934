/*
 * Handles the page's requests that change messages: sending, retrying, editing, deleting, pinning,
 * reacting, forwarding and broadcasting. Arguments arrive as tuples, are checked by the schemas
 * above the class, and go mostly to the conversation modules together with the signed-in account.
 * A broadcast differs: it goes directly to the REST service, needs a connection at that moment,
 * and reports whether it can have left the device.
 */
import { randomUUID } from 'node:crypto';
import { NOT_SENT } from '@shared/chat/broadcast-failure';
import { parseSetVideoReference } from '@shared/chat/set-video-reference';
import { z } from 'zod';
import { desktop } from '../../../platform/current';
import { getChatRestService } from '../../chat/rest/chat-rest-service';
import {
  deleteMessage,
  editMessage,
  togglePinMessage,
  updateMessageStatus,
} from '../../conversations/change-message';
import { addReaction, removeReaction } from '../../conversations/reactions';
import { forwardMessage, retryMessage, sendMessage } from '../../conversations/send-message';
import { leftNoTrace } from '../../sdk/offline/server/failures';
import { API_BASE_URL } from '../../server-address';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';
import { chatFailure, id, optional, plainFailure, thenTrue } from './chat-frame';

const text = optional(z.string());
const userIds = optional(z.array(id));
const waveform = optional(z.array(z.number()));
const emoji = z.string().min(1);
const media = z.object({ mediaId: text, mediaUrl: text, mediaType: text });
const sentMedia = optional(media.extend({ mediaThumbnailUrl: text }));
/** A malformed reference is dropped; the message still goes out. */
const setVideo = z
  .unknown()
  .transform((value) => parseSetVideoReference(value) ?? undefined)
  .optional();
/**
 * The text is given twice because a missing list and an empty one fail in different checks, and
 * both should read the same to the user.
 */
const recipients = z.array(id, 'No recipients selected').min(1, 'No recipients selected');

/** On a connection that has just ended, a request would hang, and its outcome be unknown. */
function assertNetwork(): void {
  // Asks about the server's own address. The error carries a system error code, so it can be told
  // apart by code like a real network failure.
  if (desktop().networkOnline(API_BASE_URL)) return;
  throw Object.assign(new Error('The network is down'), { code: 'ENETDOWN' });
}

/** Sending a broadcast again makes a second one, so the page has to know whether this one left. */
const broadcastFailure = (error: unknown, label: string) => ({
  ...chatFailure(error, label),
  ...(leftNoTrace(error) && { details: NOT_SENT }),
});

/**
 * The order within each tuple is the order in which the page passes its arguments. Inserting an
 * element anywhere but at the end would shift the meaning of those behind it.
 */
export class ChatMessagesIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    chatSendMessage: {
      label: 'Failed to send message',
      args: z.tuple([
        id,
        z.string(),
        text,
        text,
        sentMedia,
        userIds,
        waveform,
        setVideo,
        optional(z.guid()),
      ]),
      // Names the nine positions and regroups them into one object, so `sendMessage` does not
      // depend on their order. The names `media`, `waveform` and `id` hide the schemas of the same
      // name within this function. The id comes last and is optional, but must be a GUID if the
      // page sends one.
      run: (
        [
          conversationId,
          content,
          replyToId,
          tempId,
          media,
          mentionedUserIds,
          waveform,
          setVideoReference,
          id,
        ],
        { account },
      ) =>
        sendMessage(account, {
          id,
          conversationId,
          content,
          replyToId,
          tempId,
          media,
          mentionedUserIds,
          waveform,
          setVideoReference,
        }),
      failure: chatFailure,
    },
    chatRetryMessage: {
      label: 'Failed to retry message',
      args: z.tuple([id]),
      run: (args, { account }) => retryMessage(account, ...args),
      failure: chatFailure,
    },
    chatUpdateMessage: {
      label: 'Failed to update message',
      args: z.tuple([id, z.string(), userIds]),
      // The third argument replaces the mentions along with the text; it may be left out.
      run: (args, { account }) => editMessage(account, ...args),
      failure: plainFailure,
    },
    chatDeleteMessage: {
      label: 'Failed to delete message',
      args: z.tuple([id]),
      run: (args, { account }) => thenTrue(deleteMessage(account, ...args)),
      failure: plainFailure,
    },
    chatTogglePinMessage: {
      label: 'Failed to toggle pin message',
      args: z.tuple([id]),
      run: (args, { account }) => togglePinMessage(account, ...args),
      failure: chatFailure,
    },
    chatAddReaction: {
      label: 'Failed to add reaction',
      args: z.tuple([id, emoji, text, text]),
      // The tuple accepts two further texts, but they are not used: who reacts is decided by the
      // account, not by the page.
      run: ([messageId, emoji], { account }) => addReaction(account, messageId, emoji),
      failure: plainFailure,
    },
    chatRemoveReaction: {
      label: 'Failed to remove reaction',
      args: z.tuple([id, emoji, text]),
      run: ([messageId, emoji], { account }) => removeReaction(account, messageId, emoji),
      failure: plainFailure,
    },
    chatUpdateMessageStatus: {
      label: 'Failed to update message status',
      args: z.tuple([id, z.string()]),
      // The only change here that is passed on without an account.
      run: (args) => updateMessageStatus(...args),
      failure: plainFailure,
    },
    chatForwardMessage: {
      label: 'Failed to forward message',
      args: z.tuple([z.string(), z.array(id), optional(media.extend({ waveform }))]),
      // Takes a list of conversations for one text. Targets that cannot be reached are left out of
      // the result, as conversations.test.ts shows with two of three.
      run: (args, { account }) => forwardMessage(account, ...args),
      failure: plainFailure,
    },
    chatBroadcast: {
      label: 'Failed to broadcast message',
      args: z.tuple([recipients, text, text, userIds]),
      run: ([recipientUserIds, bodyText, attachmentId, mentionedUserIds]) => {
        // Checked before anything is sent, so a refusal here is certain to mean that no broadcast
        // went out.
        assertNetwork();
        // Each call draws a new broadcast id, so a second attempt is a separate broadcast to the
        // server. An empty text is turned into undefined, which lets an attachment go out without
        // a blank body.
        return getChatRestService().broadcast({
          clientBroadcastId: randomUUID(),
          recipientUserIds,
          bodyText: bodyText || undefined,
          attachmentId,
          mentionedUserIds,
        });
      },
      failure: broadcastFailure,
    },
  };
}
