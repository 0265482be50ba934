/*
 * Shows one conversation, or an invitation to start one if there is none to show. The tab's own id
 * wins over the store's selection, and the active tab writes its id back to the store.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { NoticeState } from '@/components/ui/notice-state';
import type { PageProps } from '@/features/contribution';
import { useChatStore } from '@/stores/chat-store';
import { ConversationView } from '../components/conversation/conversation-view';
import { useConversationTabActive } from '../hooks/use-conversation-tab';
import { openCreateGroup, openNewChat } from '../lib/chat-tabs';

export function ChatPage({ params: { conversationId } }: PageProps) {
  const { t } = useTranslation();
  const isActive = useConversationTabActive(conversationId);
  // A tab with an empty id follows the selection in the store; one with an id ignores it.
  const shownId = useChatStore((chat) => conversationId || chat.selectedConversationId);
  // Hidden tabs stay mounted, and must not fight over the selection.
  useEffect(() => {
    if (isActive && conversationId) useChatStore.getState().selectConversation(conversationId);
  }, [isActive, conversationId]);

  // The key remounts the view when the conversation changes, so no local state of one conversation
  // carries over into the next.
  if (shownId)
    return <ConversationView key={shownId} conversationId={shownId} isActive={isActive} />;
  return (
    <NoticeState
      icon="chat"
      title={t('chat.empty.title')}
      description={t('chat.empty.description')}
      className="h-full justify-center"
      action={
        <div className="flex gap-3">
          <Button onClick={openNewChat}>{t('chat.empty.newConversation')}</Button>
          <Button variant="secondary" onClick={openCreateGroup}>
            {t('chat.createGroup')}
          </Button>
        </div>
      }
    />
  );
}
