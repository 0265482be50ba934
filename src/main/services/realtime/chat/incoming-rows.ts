/** What the broker reports goes straight into the mirror. A failure is left to the next pull. */
import { chatStatusApplies } from '@shared/chat/catalog';
import type { ChatMessage } from '@shared/chat/records';
import { logger } from '../../../logger';
import { keepQueuedChangesInView } from '../../chat/outbox/current-queue';
import { sdkStorage } from '../../persistence/sdk-storage';

const MESSAGES = 'chat_messages';

const EDITED: ReadonlySet<string> = new Set(['content', 'is_edited']);

const isBlank = (value: unknown) => value == null || (Array.isArray(value) && value.length === 0);

/**
 * Events carry partial rows, and a late one an old status or the text before an edit: none of it may
 * undo what is known.
 */
export function storeIncomingChatMessage(message: ChatMessage): void {
  if (!message.id) return;
  try {
    const stored = sdkStorage.getRawRowById(MESSAGES, message.id);
    const isFromBeforeEdit = stored?.is_edited === true && message.is_edited === false;
    const isNews = ([column, value]: [string, unknown]) => {
      if (column === 'status') return chatStatusApplies(stored?.status, value);
      if (isFromBeforeEdit && EDITED.has(column)) return false;
      return !isBlank(value);
    };
    const given = Object.entries(message).filter((entry) => !stored || isNews(entry));
    sdkStorage.storeRows(MESSAGES, [{ ...stored, ...Object.fromEntries(given) }]);
    keepQueuedChangesInView();
  } catch (error) {
    logger.error('[MqttRealtime] Failed to store incoming chat message:', error);
  }
}

export function storeMessageStatus(id: string, status: string): void {
  const stored = sdkStorage.getRowById(MESSAGES, id);
  if (!stored) {
    logger.info(`[MqttRealtime] Message ${id} not found locally — skipping status update`);
  } else if (chatStatusApplies(stored.status, status)) {
    sdkStorage.storeRows(MESSAGES, [{ ...stored, status, updated_at: new Date().toISOString() }]);
    logger.info(`[MqttRealtime] Message ${id} status updated: ${stored.status} -> ${status}`);
  } else {
    logger.info(`[MqttRealtime] Ignoring status update ${status} (current: ${stored.status})`);
  }
}

/** The row stays as a tombstone, so that the next pull can reconcile it. */
export function storeTombstone(
  table: typeof MESSAGES | 'chat_conversations',
  id: string,
  deletedAt: string | null,
): void {
  const stored = sdkStorage.getRowById(table, id);
  const now = new Date().toISOString();
  if (stored)
    sdkStorage.storeRows(table, [{ ...stored, deleted_at: deletedAt ?? now, updated_at: now }]);
}
