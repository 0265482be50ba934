/*
 * Defines the tables for conversations, their participants and messages, reactions, read receipts
 * and notifications. They all use `access.recorded`, which gives every listed role all four
 * rights, so the roles alone do not tell one person's rows from another's. That is what the
 * `personal` conditions express: conversations by their own id, participants and messages by their
 * conversation, reactions and receipts by their message, and notifications by their recipient.
 */
import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/**
 * Shared by messages and participants, which both carry `conversation_id`; the conversations
 * themselves need their own text because their key is `id`. It names the conversation and not the
 * sender: if the user's conversations are A and B, it covers everybody's messages in both.
 */
const ownConversations = 'conversation_id IN conversations($user_id)';

/** Chat and notifications. */
export const messages = {
  chat_conversations: {
    columns: {
      uuid: 'company_id client_contract_id created_by',
      text: 'title group_avatar_url',
      instant: 'last_message_at',
      boolean: 'is_group is_archived',
    },
    access: access.recorded,
    personal: 'id IN conversations($user_id)',
    silos: ['staff'],
  },
  chat_messages: {
    columns: {
      uuid: 'conversation_id company_id sender_id reply_to_id pinned_by',
      text: `sender_name content status temp_id media_id media_url media_thumbnail_url
        media_type`,
      instant: 'edited_at pinned_at',
      boolean: 'is_edited is_pinned',
      json: 'waveform set_video_reference mentioned_user_ids',
    },
    access: access.recorded,
    // The last one lets a search run through the texts without reading the rows.
    indexes: [
      'conversation_id created_at',
      'sender_id created_at',
      'sender_id status',
      'created_at conversation_id content',
    ],
    personal: ownConversations,
  },
  chat_conversation_participants: {
    columns: {
      uuid: 'conversation_id user_id company_id',
      text: 'role',
      instant: 'last_read_at joined_at',
      number: 'unread_count',
      boolean: 'is_active',
    },
    access: access.recorded,
    personal: ownConversations,
  },
  chat_message_reactions: {
    columns: { uuid: 'message_id user_id company_id', text: 'emoji' },
    access: access.recorded,
    personal: 'message_id IN chat_messages',
  },
  chat_message_read_receipts: {
    columns: { uuid: 'message_id user_id company_id', instant: 'read_at' },
    access: access.recorded,
    personal: 'message_id IN chat_messages',
    fullMirror: false,
  },
  notifications: {
    columns: {
      uuid: 'recipient_id company_id',
      text: 'title message type action_url',
      boolean: 'is_read',
      json: 'metadata',
    },
    access: access.recorded,
    indexes: ['recipient_id created_at'],
    personal: 'recipient_id = $user_id',
  },
} as const satisfies Record<string, TableDefinition>;
