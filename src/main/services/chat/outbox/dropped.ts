/** What the user sees of an operation that the server has refused for good. */
import { CHAT_STATUS_FAILED, chatStatusApplies } from '@shared/chat/catalog';
import { messageOr } from '@shared/core/failure-text';
import { isText } from '@shared/core/guards';
import type { TableName } from '@shared/sdk/generated/tables';
import { logger } from '../../../logger';
import { broadcast } from '../../broadcast';
import { forgetRows, patchMessage, storedMessage } from '../chat-mirror';
import { chatErrorStatus } from '../rest/chat-rest-error';
import { messageIdOf, payloadOf, type QueueRow } from './queue-row';
import { chatSyncHooks } from './sync-hooks';

export function markMessageFailed(id: string): void {
  const message = storedMessage(id);
  if (!message) logger.warn('[OfflineQueue] Dropped message has no mirror row to mark failed:', id);
  else if (chatStatusApplies(message.status, CHAT_STATUS_FAILED)) {
    patchMessage(message, { status: CHAT_STATUS_FAILED, updated_at: new Date().toISOString() });
  }
}

/** The server's row hasn't changed, so a delta pull wouldn't undo the optimistic one. */
function takeBack(table: TableName): void {
  chatSyncHooks
    .resync?.(table)
    .catch((error) => logger.error(`[OfflineQueue] Could not fetch ${table} again:`, error));
}

function announceRefusal(row: QueueRow, operation: string, error: unknown): void {
  broadcast('onSyncDeadLetter', {
    table: 'chat_messages',
    id: messageIdOf(row) ?? row.id,
    operation,
    code: `http_${chatErrorStatus(error)}`,
    permissionReason: null,
    message: messageOr(error, '') || null,
    ...(row.content && { text: row.content }),
  });
}

/** The conversation was deleted, or its author is no longer in it. */
const OUT_OF_REACH: readonly unknown[] = [403, 404];

function reportDroppedSend(row: QueueRow, error: unknown): void {
  markMessageFailed(row.id);
  // The failed message leaves the screen with its conversation.
  if (OUT_OF_REACH.includes(chatErrorStatus(error))) announceRefusal(row, 'insert', error);
}

export function reportDropped(row: QueueRow, error: unknown): void {
  try {
    if (row.op === 'send') reportDroppedSend(row, error);
    else if (row.op === 'react')
      forgetRows('chat_message_reactions', [payloadOf(row).optimisticId].filter(isText));
    else if (row.op === 'unreact') takeBack('chat_message_reactions');
    else {
      announceRefusal(row, row.op === 'delete' ? 'delete' : 'update', error);
      takeBack('chat_messages');
    }
  } catch (failure) {
    logger.error('[OfflineQueue] Failed to report dropped operation:', row.id, failure);
  }
}
