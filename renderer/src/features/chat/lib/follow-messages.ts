/*
 * Translates message events into cache refreshes. Changes to messages share one path that also
 * covers analytics, the rows outside the chat and the conversation list; reactions, receipts and
 * statuses take a narrower one that leaves these out. Inserts in a change set touch the chat store
 * too, where they replace pending bubbles.
 */
import { isText, textOrNull } from '@shared/core/guards';
import type { Release } from '@shared/core/release';
import type { SyncChangeSet } from '@shared/sdk/change-set';
import { toRealtimeMessageItem } from '@/lib/chat/view-models';
import { ipc } from '@/lib/ipc';
import { queueAnalyticsRefresh } from '@/lib/query/analytics-invalidation';
import { type QueryKey, queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import type { QueryClient } from '@/lib/query/view-query';
import { useChatStore } from '@/stores/chat-store';
import { refreshConversationList } from './refresh-conversation-list';

const { chat } = queryKeys;
/** Screens outside the chat list messages as rows. */
const MESSAGE_ROWS = queryKeys.entity.all('chatMessages');

function messagesOf(conversationId: unknown): QueryKey[] {
  // An event without a usable conversation id is taken to concern the selected conversation. With
  // none selected, no message list is named, though the other refreshes of the caller still run.
  const id = textOrNull(conversationId) ?? useChatStore.getState().selectedConversationId;
  return id ? [chat.messages(id)] : [];
}

/** Keeps message lists, pending bubbles and the list's previews current. */
export function followMessages(cache: QueryClient): readonly Release[] {
  const refresh = (keys: readonly QueryKey[]) => void refreshReads(cache, keys);

  function messagesChanged(keys: readonly QueryKey[]): void {
    queueAnalyticsRefresh(cache);
    refresh([...keys, MESSAGE_ROWS]);
    void refreshConversationList(cache);
  }

  function onChanges({ inserts = [], updates = [], deletes = [] }: Partial<SyncChangeSet>): void {
    for (const row of inserts) {
      // The temporary id is what ties a row to its pending bubble; a row without one appears
      // through the refresh below.
      if (!isText(row.temp_id)) continue;
      const message = toRealtimeMessageItem(row);
      // The swap comes before the refresh is started, so the bubble needn't wait for a new read to
      // become a real message.
      if (message) useChatStore.getState().replacePendingWithReal(row.temp_id, message);
    }
    // A set, so that ten new messages in one conversation ask for its list once.
    const touched = new Set(
      [...inserts, ...updates].map((row) => row.conversation_id).filter(isText),
    );
    // A delete carries no conversation, and an empty change set means "read again".
    const isBroad = deletes.length > 0 || touched.size === 0;
    // An insert in 'a' and an update in 'b' refresh those two lists; one delete beside them widens
    // this to the key for message lists in general.
    messagesChanged(isBroad ? [chat.messageList()] : [...touched].map(chat.messages));
  }

  return [
    ipc.chat.onSyncChanges('chat_messages', onChanges),
    ipc.chat.onSyncChanges('chat_message_reactions', () => refresh([chat.messageList()])),
    ipc.chat.onSyncChanges('chat_message_read_receipts', () => refresh([chat.readReceiptList()])),
    ipc.chat.onNewMessage((row) => messagesChanged(messagesOf(row.conversation_id))),
    ipc.chat.onMessageUpdated((row) => messagesChanged(messagesOf(row.conversation_id))),
    ipc.chat.onMessageDeleted(() => messagesChanged([chat.messageList()])),
    // The receipts aren't mirrored in full; a status is the surest sign of a new one.
    ipc.chat.onMessageStatus(({ conversation_id, message_id }) =>
      refresh([...messagesOf(conversation_id), chat.readReceipts(message_id)]),
    ),
  ];
}
