import { useTranslation } from 'react-i18next';
import { useUnsentGuard } from '@/hooks/use-unsent-guard';
import type { MessageItem } from '@/lib/chat/view-models';
import { useChatStore } from '@/stores/chat-store';
import { mediaAddressOf } from '../lib/message-payload';

/** A text under way reaches its recipient without this window; media can't be sent later. */
const needsWindow = (bubble: MessageItem): boolean =>
  bubble.status === 'failed' || (bubble.status === 'sending' && mediaAddressOf(bubble) !== null);

/** A message that failed exists only as its bubble, which is gone with the window. */
export function useUndeliveredGuard(conversationId: string): void {
  const { t } = useTranslation();
  const pending = useChatStore((chat) => chat.getPendingMessages(conversationId));
  const undelivered = pending.filter(needsWindow);
  useUnsentGuard({
    isUnsent: undelivered.length > 0,
    isSending: undelivered.some(({ status }) => status === 'sending'),
    reason: t('chat.composer.unsent'),
    text: undelivered.flatMap(({ content }) => content || []).join('\n\n'),
    discard() {
      for (const { id } of undelivered)
        useChatStore.getState().removePendingMessage(conversationId, id);
    },
  });
}
