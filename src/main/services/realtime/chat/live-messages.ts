import type { ChatMessage } from '@shared/chat/records';
import { asRecord, isRecord, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { logger } from '../../../logger';
import { getChatRestService } from '../../chat/rest/chat-rest-service';
import { validateRow } from '../../persistence/schema/validate-rows';
import { serverNow } from '../../server-clock';
import type { ChatOutlets } from './chat-outlets';
import { storeIncomingChatMessage, storeMessageStatus, storeTombstone } from './incoming-rows';
import { MessageBacklog } from './message-backlog';
import { RecentKeys } from './recent-keys';

const RECENT_MESSAGE_ID_WINDOW = 500;

/** Like every row from the server, one that doesn't fit its schema is logged and passed on. */
const messageOf = (row: UnknownRecord): ChatMessage => ({
  ...validateRow('chat_messages', row),
  id: textOrNull(row.id) ?? '',
});

/**
 * Applies one user's incoming messages. Most arrive twice, on the plain topic and as a durable
 * event, and must be announced only once.
 */
export class LiveMessages {
  readonly #recentIds = new RecentKeys<string>(RECENT_MESSAGE_ID_WINDOW);
  readonly #backlog: MessageBacklog;
  readonly #openedAt = serverNow();

  constructor(
    private readonly userId: string,
    private readonly outlets: ChatOutlets,
    catchUp: () => Promise<unknown> | null,
  ) {
    this.#backlog = new MessageBacklog(userId, catchUp, (message, isNewest) =>
      this.#announce(message, isNewest),
    );
  }

  /** A frame of the plain topic. */
  handleChatMessage({ op, table, data }: UnknownRecord): void {
    if (table === 'chat_message_status') this.statusChanged(asRecord(data));
    else if (isRecord(data)) this.#apply(op, messageOf(data));
  }

  /**
   * History is only stored, unless it was written since this began. Its id is remembered, so a later
   * live copy stays silent too.
   */
  created(message: ChatMessage, isHistory = false): void {
    storeIncomingChatMessage(message);
    const isRepeated = message.id !== '' && !this.#recentIds.remember(message.id);
    const isOld = Date.parse(message.created_at ?? '') < this.#openedAt;
    if (isRepeated || (isHistory && isOld)) return;
    if (this.#backlog.concerns(message)) {
      // The lists show it at once. Whether it is still news turns out later.
      this.outlets.send('onChatMessageUpdated', message);
      this.#backlog.add(message);
    } else {
      this.#announce(message);
    }
  }

  #announce(message: ChatMessage, hasBanner = true): void {
    this.outlets.send('onChatNewMessage', message);
    if (!message.sender_id || message.sender_id === this.userId) return;
    if (hasBanner) this.outlets.notify(message);
    if (message.id) sendDeliveryAck(message.id);
  }

  updated(message: ChatMessage): void {
    storeIncomingChatMessage(message);
    this.outlets.send('onChatMessageUpdated', message);
  }

  deleted({ id, deleted_at }: ChatMessage): void {
    try {
      storeTombstone('chat_messages', id, textOrNull(deleted_at));
    } catch (error) {
      logger.error('[MqttRealtime] Failed to apply message deletion locally:', error, id);
    }
    this.outlets.send('onChatMessageDeleted', { id });
  }

  /** Announced even when it doesn't apply: a window may hold the message as pending. */
  statusChanged(update: UnknownRecord): void {
    const id = textOrNull(update.message_id);
    const status = textOrNull(update.status);
    if (!id || !status) {
      logger.warn('[MqttRealtime] Invalid message status update: missing id or status');
      return;
    }
    logger.info(`[MqttRealtime] Message status update: ${id} -> ${status}`);
    try {
      storeMessageStatus(id, status);
      const conversation_id = textOrNull(update.conversation_id) ?? undefined;
      this.outlets.send('onChatMessageStatus', { message_id: id, conversation_id, status });
    } catch (error) {
      logger.error('[MqttRealtime] Failed to update message status:', error);
    }
  }

  #apply(op: unknown, message: ChatMessage): void {
    const conversation = textOrNull(message.conversation_id) ?? 'unknown';
    const ids = `conversation=${conversation} message=${message.id || 'unknown'}`;
    logger.info(`[MqttRealtime] Chat message received: op=${op} ${ids}`);
    if (op === 'created' || op === 'batch_sync') this.created(message);
    else if (op === 'updated') this.updated(message);
    else if (op === 'deleted') this.deleted(message);
    else logger.warn('[MqttRealtime] Unknown chat op:', op);
  }
}

/** Never retried: losing it only delays the sender's second tick. */
function sendDeliveryAck(messageId: string): void {
  getChatRestService()
    .markAsDelivered(messageId)
    .catch((error) => logger.warn('[MqttRealtime] Delivery ack failed:', error));
}
