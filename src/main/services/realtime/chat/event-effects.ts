/*
 * Turns one durable chat event into its local effects, chosen by `event_type`. Message events go
 * to `LiveMessages` with the row or delivery they carry. Events without a row only send hints
 * naming the tables to pull. A deleted conversation is written to the mirror at once and then
 * announced. `isHistory` matters only for created messages.
 */
import { asRecord, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { EMPTY_CHANGE_SET } from '@shared/sdk/change-set';
import { logger } from '../../../logger';
import { announceChanges } from '../../broadcast';
import type { HintOperation } from '../sync-hints';
import type { ChatOutlets } from './chat-outlets';
import { storeTombstone } from './incoming-rows';
import type { LiveMessages } from './live-messages';
import { toRealtimeMessageRow } from './message-row';

/** These events carry no row, so only a pull brings their change into the mirror. */
const HINTS = new Map<unknown, Readonly<Record<string, HintOperation>>>([
  ['reaction.added', { chat_message_reactions: 'c' }],
  ['reaction.removed', { chat_message_reactions: 'd' }],
  ['read.cursor.updated', { chat_message_read_receipts: 'u', chat_conversations: 'u' }],
  ['participant.added', { chat_conversation_participants: 'u', chat_conversations: 'u' }],
  ['participant.updated', { chat_conversation_participants: 'u', chat_conversations: 'u' }],
  ['participant.removed', { chat_conversation_participants: 'd', chat_conversations: 'u' }],
  ['conversation.user_state.updated', { chat_conversations: 'u' }],
]);

/** What one durable event does, the first time it is seen. */
export function applyChatEvent(
  event: UnknownRecord,
  isHistory: boolean,
  messages: LiveMessages,
  outlets: ChatOutlets,
): void {
  const payload = asRecord(event.payload);
  // Null when the payload holds no usable message; the message cases below then do nothing.
  const message = toRealtimeMessageRow(payload.message);
  switch (event.event_type) {
    case 'message.created':
      if (message) messages.created(message, isHistory);
      return;
    case 'message.updated':
      if (message) messages.updated(message);
      return;
    case 'message.deleted':
      if (message?.id) messages.deleted(message);
      return;
    case 'message.delivered': {
      const delivery = asRecord(payload.delivery);
      // The payload may lack the conversation, in which case the event's own field supplies it.
      const conversation_id = delivery.conversation_id ?? event.conversation_id;
      messages.statusChanged({ ...delivery, conversation_id });
      return;
    }
    case 'conversation.updated': {
      const conversation = asRecord(payload.conversation);
      const id = textOrNull(conversation.id) ?? textOrNull(event.conversation_id);
      const deletedAt = textOrNull(conversation.deleted_at);
      // An ordinary update only asks for a pull. A deletion is applied here without one, but needs
      // an id from the payload or the event; with neither, nothing happens.
      if (!deletedAt) outlets.hint('chat_conversations', 'u');
      else if (id) applyLocalConversationDeletion(id, deletedAt, outlets);
      return;
    }
    default: {
      // An unknown type is logged and otherwise passed over, as the loop then runs over an empty
      // object. A known one may hint at several tables: `participant.removed` sends 'd' for the
      // participants and 'u' for the conversations.
      const hints = HINTS.get(event.event_type);
      if (!hints)
        logger.warn('[MqttRealtime] Unhandled durable chat event type:', event.event_type);
      for (const [table, operation] of Object.entries(hints ?? {})) outlets.hint(table, operation);
    }
  }
}

/**
 * The tombstone comes first, so whoever reacts to the announcements finds the deletion already in
 * the mirror. If storing it fails, neither announcement goes out, and the error is logged instead
 * of reaching the caller.
 */
function applyLocalConversationDeletion(id: string, deletedAt: string, { send }: ChatOutlets) {
  try {
    storeTombstone('chat_conversations', id, deletedAt);
    // The unread badge follows this announcement too.
    announceChanges('chat_conversations', { ...EMPTY_CHANGE_SET, deletes: [id] });
    send('onChatConversationDeleted', { id });
  } catch (error) {
    logger.error('[MqttRealtime] Failed to apply conversation deletion locally:', error, id);
  }
}
