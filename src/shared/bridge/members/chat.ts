/*
 * Types the chat's requests for conversations, participants, messages, media and presence, and the
 * events that report changes to them. A window registers its runtime under a lease and gets the
 * connection state of that moment in return; the realtime events tell of later changes, and the
 * same lease ends the registration. The events differ in how much they carry: a new or updated
 * message arrives whole, while a deletion or a status change brings little more than ids, which a
 * listener has to match with the records it holds.
 */
import type {
  ChatBroadcastResult,
  ChatContact,
  ChatConversation,
  ChatExportLabels,
  ChatForwardMedia,
  ChatMediaMetadata,
  ChatMessage,
  ChatMessagePage,
  ChatMessageSearchResult,
  ChatMessageWithReactions,
  ChatParticipant,
  ChatReaction,
  ChatReadReceipt,
  ChatSendMedia,
  ConversationChanges,
  ConversationItem,
  PresencePrivacy,
} from '../../chat/records';
import type { SetVideoReference } from '../../chat/set-video-reference';
import { event, message, request } from '../member';
import type { FileSelectOptions } from './files';

/**
 * The values a user can set through `chatUpdatePresence`. The join and leave events carry only a
 * user id, so a listener can't learn from them that somebody is `away`.
 */
export type Presence = 'online' | 'away' | 'offline';

/**
 * Payload of both deletion events, for a message and for a conversation. A deleted message comes
 * without its conversation's id, so a listener has to look for it among the messages it holds.
 */
interface Deleted {
  readonly id: string;
}

/**
 * Payload of both typing events. Somebody can be typing in more than one conversation, so state
 * has to be kept per pair of ids: a stop for user A in conversation 1 mustn't clear the notice for
 * user A in conversation 2.
 */
interface TypingNotice {
  readonly userId: string;
  readonly conversationId: string;
  /**
   * May be a string, null or absent, so whoever displays the notice needs another way to name the
   * user, starting from `userId`.
   */
  readonly legacyName?: string | null;
}

/** The chat's connection state when a window joins. */
export interface RealtimeConnection {
  /** `starting`: the first connection is still to come, and an event will tell of it. */
  readonly status: 'starting' | 'connected' | 'reconnecting' | 'disconnected';
  /**
   * These three fields are optional whatever the status is. The type is no discriminated union, so
   * a check of `status` doesn't narrow them and each needs its own check for undefined. The names
   * match the reconnecting event's `attempt` and `maxAttempts`, but the disconnected event calls
   * its count `attempts`, which has to be mapped by hand.
   */
  readonly attempt?: number;
  readonly maxAttempts?: number;
  /**
   * The disconnected event, unlike this snapshot, is bound to give a reason.
   */
  readonly reason?: string;
}

/** Where a click on a chat's banner leads. */
export interface ChatPlace {
  readonly conversationId: string;
  /**
   * When absent, the place is the conversation as a whole, with no message to scroll to.
   */
  readonly messageId?: string;
}

/**
 * Result of the file dialog and of both requests that save a temporary file. The latter take bytes
 * and give back a path, so a recording or picture that exists only in the page's memory can
 * afterwards be referred to as a file.
 */
interface LocalFile {
  readonly filePath: string;
}

/**
 * Shared by the requests that add, remove, promote and demote a participant. Both ids are strings,
 * so swapping them compiles. `chatLeaveGroup` takes the conversation alone, as it names no other
 * user.
 */
type ParticipantArgs = [conversationId: string, userId: string];

/** Conversations, messages, presence, and the realtime events that keep them live. */
export const chatMembers = {
  chatGetAllConversations: request<[], readonly ConversationItem[]>('chat:getAllConversations'),
  chatGetConversations: request<[clientId: string], readonly ChatConversation[]>(
    'chat:getConversations',
  ),
  /** Everybody whom the user can write to, or only the one named, or only the first by name. */
  chatGetClients: request<[clientId?: string, first?: number], readonly ChatContact[]>(
    'chat:getClients',
  ),
  chatCreateOrGetDirect: request<[clientId: string, requireServer?: boolean], ChatConversation>(
    'chat:createOrGetDirectConversation',
  ),
  chatCreateGroup: request<[title: string, participantIds: readonly string[]], ChatConversation>(
    'chat:createGroupConversation',
  ),
  chatUpdateConversation: request<
    [conversationId: string, changes: ConversationChanges],
    ChatConversation
  >('chat:updateConversation'),
  chatDeleteConversation: request<[conversationId: string], true>('chat:deleteConversation'),
  chatArchiveConversation: request<[conversationId: string], true>('chat:archiveConversation'),
  chatUnarchiveConversation: request<[conversationId: string], true>('chat:unarchiveConversation'),
  chatMarkConversationAsRead: request<[conversationId: string]>('chat:markConversationAsRead'),
  chatExport: request<[conversationId: string, labels: ChatExportLabels], boolean>(
    'chat:exportChat',
  ),

  chatGetParticipants: request<[conversationId: string], readonly ChatParticipant[]>(
    'chat:getParticipants',
  ),
  chatAddParticipant: request<ParticipantArgs, true>('chat:addParticipant'),
  chatRemoveParticipant: request<ParticipantArgs, true>('chat:removeParticipant'),
  chatPromoteToAdmin: request<ParticipantArgs, true>('chat:promoteToAdmin'),
  chatDemoteFromAdmin: request<ParticipantArgs, true>('chat:demoteFromAdmin'),
  chatLeaveGroup: request<[conversationId: string], true>('chat:leaveGroup'),

  chatGetMessages: request<
    [conversationId: string, options?: { readonly before?: string; readonly limit?: number }],
    readonly ChatMessageWithReactions[]
  >('chat:getMessages'),
  chatGetMessagesPaginated: request<
    [conversationId: string, before?: string, limit?: number],
    ChatMessagePage
  >('chat:getMessagesPaginated'),
  chatSearchMessages: request<[query: string, limit?: number], readonly ChatMessageSearchResult[]>(
    'chat:searchMessages',
  ),
  chatSendMessage: request<
    [
      conversationId: string,
      content: string,
      replyToId?: string,
      tempId?: string,
      media?: ChatSendMedia,
      mentionedUserIds?: readonly string[],
      waveform?: readonly number[],
      setVideoReference?: SetVideoReference,
      clientMessageId?: string,
    ],
    ChatMessage
  >('chat:sendMessage'),
  chatRetryMessage: request<[messageId: string], ChatMessage>('chat:retryMessage'),
  chatUpdateMessage: request<
    [messageId: string, content: string, mentionedUserIds?: readonly string[]],
    ChatMessage
  >('chat:updateMessage'),
  chatUpdateMessageStatus: request<[messageId: string, status: string], ChatMessage>(
    'chat:updateMessageStatus',
  ),
  chatDeleteMessage: request<[messageId: string], true>('chat:deleteMessage'),
  chatTogglePinMessage: request<[messageId: string], ChatMessage>('chat:togglePinMessage'),
  chatForwardMessage: request<
    [content: string, conversationIds: readonly string[], media?: ChatForwardMedia],
    readonly ChatMessage[]
  >('chat:forwardMessage'),
  chatBroadcast: request<
    [
      recipientIds: readonly string[],
      text?: string,
      attachmentId?: string,
      mentionedUserIds?: readonly string[],
    ],
    ChatBroadcastResult
  >('chat:broadcast'),
  chatAddReaction: request<
    [messageId: string, emoji: string, userId?: string, userName?: string],
    ChatReaction | null
  >('chat:addReaction'),
  chatRemoveReaction: request<[messageId: string, emoji: string, userId?: string], null>(
    'chat:removeReaction',
  ),
  chatGetReadReceipts: request<[messageId: string], readonly ChatReadReceipt[]>(
    'chat:getReadReceipts',
  ),
  chatGetSetVideoReference: request<[messageId: string], SetVideoReference>(
    'chat:getSetVideoReference',
  ),

  chatDownloadMedia: request<[address: string, fileName?: string, dialogTitle?: string], boolean>(
    'chat:downloadMedia',
  ),
  chatGetMediaMetadata: request<[mediaId: string], ChatMediaMetadata>('chat:getMediaMetadata'),
  chatOpenCachedMedia: request<[cachedAddress: string, mimeType?: string], true>(
    'chat:openCachedMedia',
  ),
  chatOpenFileDialog: request<[options?: FileSelectOptions], LocalFile>('chat:openFileDialog'),
  chatSaveTempAudioFile: request<[bytes: Uint8Array, extension?: string], LocalFile>(
    'chat:saveTempAudioFile',
  ),
  chatSaveTempMediaFile: request<
    [bytes: Uint8Array, extension?: string, prefix?: string],
    LocalFile
  >('chat:saveTempMediaFile'),

  chatGetOnlineUsers: request<[], readonly string[]>('chat:getOnlineUsers'),
  chatUpdatePresence: request<[presence: Presence]>('chat:updatePresence'),
  chatGetPresencePrivacy: request<[], PresencePrivacy>('chat:getPresencePrivacy'),
  chatUpdatePresencePrivacy: request<[visibility: string], PresencePrivacy>(
    'chat:updatePresencePrivacy',
  ),
  chatSendTypingStart: request<[conversationId: string]>('chat:sendTypingStart'),
  chatSendTypingStop: request<[conversationId: string]>('chat:sendTypingStop'),

  chatRegisterRuntime: request<[lease: string, actorId: string], RealtimeConnection>(
    'chat:registerRuntime',
  ),
  chatUnregisterRuntime: request<[lease: string]>('chat:unregisterRuntime'),
  chatReconnect: request('chat:reconnect'),
  setChatTabActive: message<[active: boolean]>('chat:setTabActive'),

  onChatNewMessage: event<ChatMessage>('chat:message:new'),
  onChatMessageUpdated: event<ChatMessage>('chat:message:updated'),
  onChatMessageDeleted: event<Deleted>('chat:message:deleted'),
  onChatMessageStatus: event<{
    /**
     * The names in this payload are in snake case, whereas the other payloads declared here use
     * camel case; a handler written for `conversationId` would read undefined.
     */
    readonly message_id: string;
    /**
     * May be missing, in which case the message has to be found by `message_id` alone.
     */
    readonly conversation_id?: string;
    /**
     * Not restricted to known values, as in `chatUpdateMessageStatus`, so a listener has to cope
     * with a status it doesn't recognise.
     */
    readonly status: string;
  }>('chat:message:status'),
  onChatConversationDeleted: event<Deleted>('chat:conversation:deleted'),
  onChatTypingStart: event<TypingNotice>('chat:typing:start'),
  onChatTypingStop: event<TypingNotice>('chat:typing:stop'),
  onChatPresenceJoin: event<{ readonly userId: string }>('chat:presence:join'),
  onChatPresenceLeave: event<{ readonly userId: string }>('chat:presence:leave'),
  onChatNotificationNavigate: event<ChatPlace>('chat:notification:navigate'),
  onRealtimeConnected: event('realtime:connected'),
  onRealtimeDisconnected: event<{ readonly reason: string; readonly attempts: number }>(
    'realtime:disconnected',
  ),
  onRealtimeReconnecting: event<{
    /**
     * With a status of `reconnecting` added, `attempt` and `maxAttempts` fit into
     * `RealtimeConnection`, so one piece of state can hold both the first answer and later events.
     * `delay` has no counterpart there and has to be kept separately if it's shown.
     */
    readonly attempt: number;
    readonly delay: number;
    readonly maxAttempts: number;
  }>('realtime:reconnecting'),
  onNotificationHint: event<{ readonly notificationId: string }>('realtime:notification'),
};
