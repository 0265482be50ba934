/** What the user sees of an operation that the server has refused for good. */
import { CHAT_STATUS_FAILED, chatStatusApplies } from '@shared/chat/catalog';
import { messageOr } from '@shared/core/failure-text';
import { isText, textOrNull } from '@shared/core/guards';
import type { TableName } from '@shared/sdk/schema/tables';
import { logger } from '../../../logger';
import { broadcast } from '../../broadcast';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { forgetRows, patchMessage, storedMessage } from '../chat-mirror';
import { nameOfConversation } from '../memberships';
import { chatErrorStatus } from '../rest/chat-rest-error';
import { messageIdOf, payloadOf, type QueueRow } from './queue-row';
import { chatSyncHooks } from './sync-hooks';

/**
 * Patches only if the status may still move to failed; otherwise the row, its `updated_at`
 * included, stays untouched and nothing is announced.
 */
export function markMessageFailed(id: string): void {
  const message = storedMessage(id);
  if (!message) logger.warn('[OfflineQueue] Dropped message has no mirror row to mark failed:', id);
  else if (chatStatusApplies(message.status, CHAT_STATUS_FAILED)) {
    patchMessage(message, { status: CHAT_STATUS_FAILED, updated_at: new Date().toISOString() });
  }
}

/** The server's row hasn't changed, so a delta pull wouldn't undo the optimistic one. */
function takeBack(table: TableName): void {
  // Not awaited, so a failed fetch is only logged. Without a `resync` hook nothing happens.
  chatSyncHooks
    .resync?.(table)
    .catch((error) => logger.error(`[OfflineQueue] Could not fetch ${table} again:`, error));
}

/** A failed message shows its latest text, whatever edit was dropped with it. */
const wordsOf = (row: QueueRow): string =>
  (row.op === 'send' && storedMessage(row.id)?.content) ||
  row.content ||
  (textOrNull(payloadOf(row).content) ?? '');

/**
 * Any other operation, such as an edit, is reported as an update.
 */
const OPERATIONS: Readonly<Record<string, string>> = { send: 'insert', delete: 'delete' };

/**
 * The event names the message rather than the queue row where it can, so a refused edit carries
 * the id of the message it was for. Empty text is left out of the payload altogether.
 */
function announceRefusal(row: QueueRow, error: unknown): void {
  const text = wordsOf(row);
  broadcast('onSyncDeadLetter', {
    table: 'chat_messages',
    id: messageIdOf(row) ?? row.id,
    operation: OPERATIONS[row.op] ?? 'update',
    code: `http_${chatErrorStatus(error)}`,
    permissionReason: null,
    message: messageOr(error, '') || null,
    about: nameOfConversation(row.conversation_id, mainSdkService.getUserId()),
    changedAt: new Date(row.timestamp).toISOString(),
    ...(text && { text }),
  });
}

/**
 * Reactions are undone without a dead letter: a refused one loses its optimistic row, a refused
 * removal has its table fetched again. Other operations are announced.
 */
export function reportDropped(row: QueueRow, error: unknown): void {
  try {
    if (row.op === 'react')
      forgetRows('chat_message_reactions', [payloadOf(row).optimisticId].filter(isText));
    else if (row.op === 'unreact') takeBack('chat_message_reactions');
    else {
      announceRefusal(row, error);
      // A refused send keeps its message, marked as failed. Other changes concern a message whose
      // server version should show again, hence the fetch.
      if (row.op === 'send') markMessageFailed(row.id);
      else takeBack('chat_messages');
    }
  } catch (failure) {
    // Swallowed because the queue calls this in the middle of a drain, after deleting the row: an
    // error let through would end the drain before the next row.
    logger.error('[OfflineQueue] Failed to report dropped operation:', row.id, failure);
  }
}
