/** What the broker reports goes straight into the mirror. A failure is left to the next pull. */
import { chatStatusApplies } from '@shared/chat/catalog';
import type { ChatMessage } from '@shared/chat/records';
import { logger } from '../../../logger';
import { keepQueuedChangesInView } from '../../chat/outbox/current-queue';
import { sdkStorage } from '../../persistence/sdk-storage';

const MESSAGES = 'chat_messages';

const isBlank = (value: unknown) => value == null || (Array.isArray(value) && value.length === 0);

/** Events carry partial rows, which must never erase what the mirror knows. */
export function storeIncomingChatMessage(message: ChatMessage): void {
  if (!message.id) return;
  try {
    const stored = sdkStorage.getRawRowById(MESSAGES, message.id);
    const given = Object.entries(message).filter(([, value]) => !stored || !isBlank(value));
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
