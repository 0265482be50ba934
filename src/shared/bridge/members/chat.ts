import { event, message, request } from '../member';
import type { FileSelectOptions } from './files';

type MessageRow = Readonly<Record<string, unknown>>;
type Labels = Readonly<Record<'unknownSender' | 'dialogTitle' | 'fileTypeName', string>>;
export type Presence = 'online' | 'away' | 'offline';

interface Deleted {
  readonly id: string;
}

interface TypingNotice {
  readonly userId: string;
  readonly conversationId: string;
  readonly legacyName?: string;
}

/** How the chat stands with the server when a window joins. */
export interface RealtimeConnection {
  readonly status: 'connected' | 'reconnecting' | 'disconnected';
  readonly attempt?: number;
  readonly maxAttempts?: number;
  readonly reason?: string;
}

type ParticipantArgs = [conversationId: string, userId: string];

/** Conversations, messages, presence, and the realtime events that keep them live. */
export const chatMembers = {
  chatGetAllConversations: request<[], readonly unknown[]>('chat:getAllConversations'),
  chatGetConversations: request<[clientId: string], readonly unknown[]>('chat:getConversations'),
  chatGetClients: request<[], readonly unknown[]>('chat:getClients'),
  chatCreateOrGetDirect: request<[clientId: string, requireServer?: boolean], unknown>(
    'chat:createOrGetDirectConversation',
  ),
  chatCreateGroup: request<[title: string, participantIds: readonly string[]], unknown>(
    'chat:createGroupConversation',
  ),
  chatUpdateConversation: request<
    [
      conversationId: string,
      changes: { readonly title?: string; readonly group_avatar_url?: string | null },
    ],
    unknown
  >('chat:updateConversation'),
  chatDeleteConversation: request<[conversationId: string]>('chat:deleteConversation'),
  chatArchiveConversation: request<[conversationId: string]>('chat:archiveConversation'),
  chatUnarchiveConversation: request<[conversationId: string]>('chat:unarchiveConversation'),
  chatMarkConversationAsRead: request<[conversationId: string]>('chat:markConversationAsRead'),
  chatExport: request<[conversationId: string, labels: Labels], boolean>('chat:exportChat'),

  chatGetParticipants: request<[conversationId: string], readonly unknown[]>(
    'chat:getParticipants',
  ),
  chatAddParticipant: request<ParticipantArgs, unknown>('chat:addParticipant'),
  chatRemoveParticipant: request<ParticipantArgs, unknown>('chat:removeParticipant'),
  chatPromoteToAdmin: request<ParticipantArgs, unknown>('chat:promoteToAdmin'),
  chatDemoteFromAdmin: request<ParticipantArgs, unknown>('chat:demoteFromAdmin'),
  chatLeaveGroup: request<[conversationId: string]>('chat:leaveGroup'),

  chatGetMessages: request<
    [conversationId: string, options?: { readonly limit?: number }],
    readonly MessageRow[]
  >('chat:getMessages'),
  chatGetMessagesPaginated: request<
    [conversationId: string, before?: string, limit?: number],
    unknown
  >('chat:getMessagesPaginated'),
  chatSearchMessages: request<[query: string, limit: number], unknown>('chat:searchMessages'),
  chatSendMessage: request<
    [
      conversationId: string,
      content: string,
      replyToId?: string,
      tempId?: string,
      media?: unknown,
      mentionedUserIds?: readonly string[],
      waveform?: readonly number[],
      setVideoReference?: unknown,
      clientMessageId?: string,
    ],
    MessageRow
  >('chat:sendMessage'),
  chatRetryMessage: request<[messageId: string], MessageRow>('chat:retryMessage'),
  chatUpdateMessage: request<[messageId: string, content: string], MessageRow>(
    'chat:updateMessage',
  ),
  chatUpdateMessageStatus: request<[messageId: string, status: string], unknown>(
    'chat:updateMessageStatus',
  ),
  chatDeleteMessage: request<[messageId: string]>('chat:deleteMessage'),
  chatTogglePinMessage: request<[messageId: string], MessageRow>('chat:togglePinMessage'),
  chatForwardMessage: request<
    [content: string, conversationIds: readonly string[], media?: unknown],
    unknown
  >('chat:forwardMessage'),
  chatBroadcast: request<
    [
      recipientIds: readonly string[],
      text?: string,
      attachmentId?: string,
      mentionedUserIds?: readonly string[],
    ],
    unknown
  >('chat:broadcast'),
  chatAddReaction: request<
    [messageId: string, emoji: string, userId?: string, userName?: string],
    unknown
  >('chat:addReaction'),
  chatRemoveReaction: request<[messageId: string, emoji: string, userId?: string], unknown>(
    'chat:removeReaction',
  ),
  chatGetReadReceipts: request<[messageId: string], readonly unknown[]>('chat:getReadReceipts'),
  chatGetSetVideoReference: request<[messageId: string], unknown>('chat:getSetVideoReference'),

  chatDownloadMedia: request<[address: string, fileName: string, dialogTitle: string], boolean>(
    'chat:downloadMedia',
  ),
  chatGetMediaMetadata: request<[mediaId: string], unknown>('chat:getMediaMetadata'),
  chatOpenCachedMedia: request<[cachedAddress: string, mimeType: string]>('chat:openCachedMedia'),
  chatOpenFileDialog: request<[options?: FileSelectOptions], { readonly filePath?: string }>(
    'chat:openFileDialog',
  ),
  chatSaveTempAudioFile: request<
    [bytes: Uint8Array, extension: string],
    { readonly filePath: string }
  >('chat:saveTempAudioFile'),
  chatSaveTempMediaFile: request<
    [bytes: Uint8Array, extension: string, prefix: string],
    { readonly filePath: string }
  >('chat:saveTempMediaFile'),

  chatGetOnlineUsers: request<[], readonly string[]>('chat:getOnlineUsers'),
  chatUpdatePresence: request<[presence: Presence]>('chat:updatePresence'),
  chatGetPresencePrivacy: request<[], unknown>('chat:getPresencePrivacy'),
  chatUpdatePresencePrivacy: request<[visibility: string], unknown>('chat:updatePresencePrivacy'),
  chatSendTypingStart: request<[conversationId: string]>('chat:sendTypingStart'),
  chatSendTypingStop: request<[conversationId: string]>('chat:sendTypingStop'),

  chatRegisterRuntime: request<[lease: string, actorId: string], RealtimeConnection>(
    'chat:registerRuntime',
  ),
  chatUnregisterRuntime: request<[lease: string]>('chat:unregisterRuntime'),
  chatReconnect: request('chat:reconnect'),
  setChatTabActive: message<[active: boolean]>('chat:setTabActive'),

  onChatNewMessage: event<MessageRow>('chat:message:new'),
  onChatMessageUpdated: event<MessageRow>('chat:message:updated'),
  onChatMessageDeleted: event<Deleted>('chat:message:deleted'),
  onChatMessageStatus: event<{
    readonly message_id: string;
    readonly conversation_id?: string;
    readonly status: string;
  }>('chat:message:status'),
  onChatConversationDeleted: event<Deleted>('chat:conversation:deleted'),
  onChatTypingStart: event<TypingNotice>('chat:typing:start'),
  onChatTypingStop: event<TypingNotice>('chat:typing:stop'),
  onChatPresenceJoin: event<{ readonly userId: string }>('chat:presence:join'),
  onChatPresenceLeave: event<{ readonly userId: string }>('chat:presence:leave'),
  onChatNotificationNavigate: event<{ readonly conversationId: string }>(
    'chat:notification:navigate',
  ),
  onRealtimeConnected: event('realtime:connected'),
  onRealtimeDisconnected: event<{ readonly reason: string; readonly attempts: number }>(
    'realtime:disconnected',
  ),
  onRealtimeReconnecting: event<{
    readonly attempt: number;
    readonly delay: number;
    readonly maxAttempts: number;
  }>('realtime:reconnecting'),
  onNotificationHint: event<{ readonly notificationId: string }>('realtime:notification'),
};
