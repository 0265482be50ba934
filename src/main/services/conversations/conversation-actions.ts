import type { ChatConversation, ConversationChanges } from '@shared/chat/records';
import { EMPTY_CHANGE_SET } from '@shared/sdk/change-set';
import { logger } from '../../logger';
import { announceChanges, broadcast } from '../broadcast';
import { forgetRows } from '../chat/chat-mirror';
import { chatErrorStatus, isTransientChatError } from '../chat/rest/chat-rest-error';
import { getChatRestService } from '../chat/rest/chat-rest-service';
import type { ServerConversation } from '../chat/rest/responses';
import { scheduleChatBadgeUpdate } from '../chat/unread-badge';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import { sdkStorage } from '../persistence/sdk-storage';
import { mainSdkService } from '../sdk/main-sdk-service';
import { sdkSyncService } from '../sync/sdk-sync-service';
import type { Account } from './account';
import { forgetReadMark, markReadHere, readsToReport } from './read-marks';

const CONVERSATIONS = 'chat_conversations';
const PARTICIPANTS = 'chat_conversation_participants';

const chat = getChatRestService();

/** Mirrors the rows that the server committed. If that fails, the next pull brings them. */
export async function admitChatWrite(
  account: Account,
  conversation: ServerConversation,
): Promise<void> {
  if (account.companyId && conversation.company_id !== account.companyId) return;
  try {
    for (const table of [CONVERSATIONS, PARTICIPANTS] as const) {
      if (!account.isSame()) return;
      await sdkSyncService.applyCommittedRows(table, conversation.sync_rows?.[table] ?? []);
    }
  } catch (error) {
    logger.warn('[ChatDataIPC] Committed conversation refresh deferred:', error);
  }
}

/**
 * Fetches the conversation's rows as they are now. A pull would bring them a quarter of a minute
 * later, since the server withholds its youngest rows.
 */
export const refreshConversation = (account: Account, id: string): Promise<void> =>
  chat.getConversation(id).then(
    (conversation) => admitChatWrite(account, conversation),
    (error) => logger.warn('[ChatDataIPC] Read conversation refresh deferred:', error),
  );

/** Forgets a membership that has ended on the server; returns how many rows went. */
export function pruneStaleParticipant(conversation_id: string, user_id: string): number {
  const stale = mirrorReader.rows(PARTICIPANTS, { where: { conversation_id, user_id } });
  forgetRows(
    PARTICIPANTS,
    stale.map(({ id }) => id),
  );
  return stale.length;
}

async function reportAsRead(account: Account, id: string): Promise<void> {
  try {
    await chat.markConversationAsRead(id);
  } catch (error) {
    account.assertSame();
    if (isTransientChatError(error)) return;
    forgetReadMark(id);
    if (chatErrorStatus(error) === 403) {
      const pruned = pruneStaleParticipant(id, account.userId);
      logger.warn(
        `[ChatDataIPC] markConversationAsRead 403 for ${id} — local mirror was stale, pruned ${pruned} participant row(s)`,
      );
    }
    throw error;
  }
  account.assertSame();
  forgetReadMark(id);
  await refreshConversation(account, id);
  scheduleChatBadgeUpdate();
}

/** Holds here at once. While the server is out of reach, it is told later. */
export async function markConversationAsRead(account: Account, id: string): Promise<void> {
  markReadHere(id, account.userId);
  return reportAsRead(account, id);
}

/** To be called when every message that the server has is in the mirror. */
export async function reportWhatWasRead(account: Account): Promise<void> {
  for (const id of readsToReport(account.userId)) {
    await reportAsRead(account, id).catch((error) =>
      logger.warn('[ChatDataIPC] A conversation could not be reported as read:', error),
    );
    if (!account.isSame()) return;
  }
}

export async function updateConversation(
  account: Account,
  id: string,
  changes: ConversationChanges,
): Promise<ChatConversation> {
  const conversation = await chat.updateConversation(id, changes);
  await admitChatWrite(account, conversation);
  return conversation;
}

export async function deleteConversation(account: Account, id: string): Promise<void> {
  await chat.deleteConversation(id);
  account.assertSame();
  const row = mirrorReader.get(CONVERSATIONS, id);
  const now = new Date().toISOString();
  if (row) sdkStorage.storeRows(CONVERSATIONS, [{ ...row, deleted_at: now, updated_at: now }]);
  announceChanges(CONVERSATIONS, { ...EMPTY_CHANGE_SET, deletes: [id] });
  broadcast('onChatConversationDeleted', { id });
}

export async function setArchived(
  account: Account,
  id: string,
  is_archived: boolean,
): Promise<void> {
  try {
    await (is_archived ? chat.archiveConversation(id) : chat.unarchiveConversation(id));
  } catch (error) {
    // Out of reach, the server learns it from the queued change of the row.
    if (!isTransientChatError(error)) throw error;
  }
  account.assertSame();
  await mainSdkService.getOfflineRepo(CONVERSATIONS).update(id, { is_archived });
}
