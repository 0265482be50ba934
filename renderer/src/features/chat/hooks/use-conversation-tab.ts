import type { ConversationItem } from '@shared/chat/records';
import { useEffect, useSyncExternalStore } from 'react';
import { useTranslation } from 'react-i18next';
import { useEditorTabTitle } from '@/hooks/use-editor-tab-title';
import { watchConversation } from '@/lib/chat/watched-conversation';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { useLayoutStore } from '@/stores/layout-store';
import { chatTabTitle } from '../lib/conversation-name';
import { useMarkAsRead } from './use-chat-mutations';

const { isDetached } = getWindowMode();

/** Whether the page of this conversation is the active tab of the focused pane. */
export const useConversationTabActive = (conversationId: string | undefined): boolean =>
  useLayoutStore((layout) => {
    const tab = activeTabOf(layout);
    return (
      isDetached ||
      (tab?.type === 'chat-conversation' && tab.params.conversationId === conversationId)
    );
  });

/** Corrects the title that the opener gave the caller's tab; undefined keeps it for now. */
export function useChatTabTitle(name: string | null | undefined): void {
  useTranslation();
  useEditorTabTitle(name === undefined ? undefined : chatTabTitle(name));
}

function onFocusChange(notify: () => void) {
  window.addEventListener('focus', notify);
  window.addEventListener('blur', notify);
  return () => {
    window.removeEventListener('focus', notify);
    window.removeEventListener('blur', notify);
  };
}

/** Marks the conversation as read while the user is looking at its newest message. */
export function useReadWhileWatched(
  { id, unreadCount, lastMessageAt }: ConversationItem,
  showsNewest: boolean,
): void {
  const hasFocus = useSyncExternalStore(onFocusChange, () => document.hasFocus());
  const isWatched = showsNewest && hasFocus;
  useEffect(() => (isWatched ? watchConversation(id) : undefined), [id, isWatched]);
  const { mutate: markAsRead } = useMarkAsRead();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new message is a reason to try again
  useEffect(() => {
    if (isWatched && unreadCount > 0) markAsRead(id);
  }, [id, isWatched, unreadCount, lastMessageAt, markAsRead]);
}
