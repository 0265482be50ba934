/** What the chat's requests take and return. */
import type { CHAT_PRESENCE_VISIBILITY_VALUES } from '../sdk/schema/vocabulary';
import type { TableRow } from '../sdk/table-row';
import type { ChatMediaKind } from './media';

export type ChatConversation = TableRow<'chat_conversations'>;
export type ChatParticipant = TableRow<'chat_conversation_participants'>;
export type ChatMessage = TableRow<'chat_messages'>;
export type ChatReaction = TableRow<'chat_message_reactions'>;

export type ChatMessageWithReactions = ChatMessage & {
  readonly _reactions: readonly ChatReaction[];
};

export interface ChatMessagePage {
  readonly messages: readonly ChatMessage[];
  readonly has_more: boolean;
  readonly total?: number;
}

export interface ConversationItem {
  readonly id: string;
  /** Empty for a direct conversation. */
  readonly title: string;
  readonly isGroup: boolean;
  readonly isArchived: boolean;
  readonly lastMessageAt: string | null;
  readonly lastMessagePreview: string | null;
  readonly lastMessageMediaType: string | null;
  /** Holds a message of the user's own that was not sent. */
  readonly hasFailed: boolean;
  readonly unreadCount: number;
  readonly avatarUrl: string | null;
  /** Active members, the user included. */
  readonly participantIds: readonly string[];
  readonly createdBy: string | null;
  readonly clientContractId: string | null;
}

export interface ConversationChanges {
  readonly title?: string;
  readonly group_avatar_url?: string | null;
}

export interface ChatContact {
  readonly id: string;
  readonly name: string | null;
  readonly email: string;
  readonly avatar: string | null;
  /** The contact's highest role in the user's companies. */
  readonly type: string;
  readonly isOnline: boolean;
  readonly lastSeen: string;
}

export interface ChatMessageSearchResult {
  readonly id: string;
  readonly conversationId: string;
  readonly conversationTitle: string;
  readonly isGroup: boolean;
  readonly participantIds: readonly string[];
  readonly senderId: string | null;
  readonly content: string;
  readonly createdAt: string;
}

export interface ChatReadReceipt {
  readonly id: string;
  readonly message_id: string;
  readonly user_id: string;
  readonly user_name?: string | null;
  readonly avatar_url?: string | null;
  readonly read_at?: string | null;
}

interface UploadedMedia {
  readonly mediaId?: string;
  readonly mediaUrl?: string;
  /** A `ChatMediaKind`; older messages carry a MIME type. */
  readonly mediaType?: string;
}

export interface ChatSendMedia extends UploadedMedia {
  /** For the local bubble only. The server uses the stored medium's thumbnail. */
  readonly mediaThumbnailUrl?: string;
}

export interface ChatForwardMedia extends UploadedMedia {
  readonly waveform?: readonly number[];
}

export interface ChatMediaMetadata {
  readonly mime_type?: string | null;
  readonly original_file_name?: string | null;
}

export interface ChatBroadcastRecipientResult {
  readonly recipient_user_id: string;
  readonly status: 'sent' | 'skipped' | 'failed';
  readonly error_code?: string | null;
}

export interface ChatBroadcastResult {
  readonly recipients: readonly ChatBroadcastRecipientResult[];
}

/** The export's texts, in the window's language. */
export interface ChatExportLabels {
  readonly unknownSender: string;
  readonly dialogTitle: string;
  readonly fileTypeName: string;
  /** What stands for a message that is only an attachment. */
  readonly attachments: Readonly<Record<ChatMediaKind, string>>;
}

export interface PresencePrivacy {
  readonly presence_visibility: (typeof CHAT_PRESENCE_VISIBILITY_VALUES)[number];
}
