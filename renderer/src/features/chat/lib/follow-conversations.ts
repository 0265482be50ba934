/*
 * Subscribes to chat events and turns them into cache refreshes, tab changes and a toast.
 * Deletions from either source go through one teardown, participant changes refresh member reads
 * and the list, and a notification click leads to its conversation. The caller gets the releases
 * of all subscriptions and has to keep them to end the following.
 */
import type { ChatPlace } from '@shared/bridge/members/chat';
import type { ConversationItem } from '@shared/chat/records';
import { isText } from '@shared/core/guards';
import type { Release } from '@shared/core/release';
import type { SyncChangeSet } from '@shared/sdk/change-set';
import { toast } from 'sonner';
import { i18n } from '@/i18n';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import type { QueryClient } from '@/lib/query/view-query';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { useAuthStore } from '@/stores/auth-store';
import { useChatStore } from '@/stores/chat-store';
import { runErrand } from '@/stores/layout-store';
import { useLookupStore } from '@/stores/lookup-store';
import { closeConversationTabs, openConversation } from './chat-tabs';
import { resolveConversationName } from './conversation-name';
import { refreshConversationList } from './refresh-conversation-list';

const { chat } = queryKeys;

/** Keeps the list and the members current, and follows deletions and notification clicks. */
export function followConversations(cache: QueryClient): readonly Release[] {
  /** Runs twice per deletion, for the event and the change set. */
  function tearDown(id: string): void {
    // This has to be noted before the toast is decided: a conversation that had no tab here goes
    // without a message.
    const wasOpen = closeConversationTabs(id);
    const { selectedConversationId, selectConversation } = useChatStore.getState();
    if (selectedConversationId === id) selectConversation(null);
    // The messages are removed, not refreshed, since a new read would ask for a conversation that
    // is gone.
    cache.removeQueries({ queryKey: chat.messages(id) });
    // The id is fixed per conversation, so a second run updates the same toast instead of stacking
    // another.
    if (wasOpen) toast.info(i18n.t('chat.conversationDeleted'), { id: `conversation-gone:${id}` });
  }

  function membersChanged({ inserts = [], updates = [], deletes = [] }: Partial<SyncChangeSet>) {
    const touched = [...inserts, ...updates].map((row) => row.conversation_id).filter(isText);
    // Deletes aren't traced to a conversation here, and a change set without ids names none, so
    // both refresh the participant lists as a whole. Updates in 'a' and 'b' alone refresh just
    // those two.
    const isBroad = deletes.length > 0 || touched.length === 0;
    void refreshReads(cache, isBroad ? [chat.participantList()] : touched.map(chat.participants));
    void refreshConversationList(cache);
  }

  function navigate({ conversationId: id, messageId }: ChatPlace): void {
    const mode = getWindowMode();
    // A detached window that already shows this conversation is only sent to the message, without
    // opening a tab.
    if (mode.isDetached && mode.tabParams.conversationId === id) {
      runErrand({ messageId }, mode.tabParams);
      return;
    }
    // The name comes from the cached list. If that isn't loaded or lacks the conversation, the
    // name is null and the tab gets its fallback title.
    const known = cache.getQueryData<readonly ConversationItem[]>(chat.conversations());
    const name = resolveConversationName(
      known?.find((conversation) => conversation.id === id),
      useAuthStore.getState().userId,
      useLookupStore.getState().getDisplayName,
    );
    openConversation(id, name, messageId);
  }

  return [
    ipc.chat.onConversationDeleted(({ id }) => {
      tearDown(id);
      void refreshConversationList(cache);
    }),
    ipc.chat.onSyncChanges('chat_conversations', ({ deletes = [] }) => {
      for (const id of deletes) tearDown(id);
      void refreshConversationList(cache);
    }),
    ipc.chat.onSyncChanges('chat_conversation_participants', membersChanged),
    ipc.chat.onNotificationNavigate(navigate),
  ];
}
