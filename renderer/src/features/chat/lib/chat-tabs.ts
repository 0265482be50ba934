/*
 * Builds the tab requests for the chat screens and opens or closes conversation tabs. Opening
 * selects the conversation in the chat store and then requests its tab; closing finds tabs by type
 * and conversation id, not by tab id.
 */
import { hasDirtyTabEditors } from '@/lib/editors/editor-registry';
import type { TabRequest } from '@/lib/tabs/tab';
import { screenTab } from '@/lib/tabs/tab-requests';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { useChatStore } from '@/stores/chat-store';
import { openTab, useLayoutStore } from '@/stores/layout-store';
import { chatTabTitle } from './conversation-name';

export const conversationTab = (conversationId: string, name: string | null): TabRequest => ({
  id: `chat-${conversationId}`,
  type: 'chat-conversation',
  params: { conversationId },
  title: chatTabTitle(name),
});

/** At one of its messages, or where the user left it. */
export function openConversation(
  conversationId: string,
  name: string | null,
  messageId?: string,
): void {
  useChatStore.getState().selectConversation(conversationId);
  openTab(conversationTab(conversationId, name), { messageId });
}

/** Returns whether any was open. One with an unsent message stays, so that its text can be copied. */
export function closeConversationTabs(conversationId: string): boolean {
  const { tabs, closeTab } = useLayoutStore.getState();
  const mode = getWindowMode();
  // A detached window takes its one tab from the window mode, not from the layout store, so that
  // tab is wrapped to pass through the same filter.
  const shown = mode.isDetached
    ? [{ id: mode.tabId, type: mode.tabType, params: mode.tabParams }]
    : Object.values(tabs);
  const open = shown.filter(
    ({ type, params }) => type === 'chat-conversation' && params.conversationId === conversationId,
  );
  for (const { id } of open) if (!hasDirtyTabEditors(id)) closeTab(id);
  // Tabs kept open for unsent text count as well, so true doesn't mean that they are gone.
  return open.length > 0;
}

export const openNewChat = () => openTab(screenTab('chat-new', 'chat.newChat'));
export const openCreateGroup = () => openTab(screenTab('chat-create-group', 'chat.createGroup'));
export const openBroadcast = () => openTab(screenTab('chat-broadcast', 'chat.broadcast.title'));
