import type { ConversationItem } from '@shared/chat/records';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { type QueryClient, useMutation } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { useChatStore } from '@/stores/chat-store';
import { bubbleOf, type MessagePayload } from '../lib/message-payload';
import { refreshConversationList } from '../lib/refresh-conversation-list';

/** Never before the last message: a slow clock would put a reply above what it answers. */
function timeOfNext(conversationId: string, cache: QueryClient): string {
  const known = cache.getQueryData<readonly ConversationItem[]>(queryKeys.chat.conversations());
  const last = known?.find(({ id }) => id === conversationId)?.lastMessageAt;
  return new Date(Math.max(Date.now(), Date.parse(last ?? '') || 0)).toISOString();
}

/** Shows a bubble at once. A failure marks that bubble, and no other. */
export const useSendMessage = () =>
  useMutation({
    async mutationFn(payload: MessagePayload, { client }) {
      const { conversationId } = payload;
      const store = useChatStore.getState();
      const bubble = {
        ...bubbleOf(payload, useAuthStore.getState().userId ?? ''),
        createdAt: timeOfNext(conversationId, client),
      };
      store.addPendingMessage(conversationId, bubble);
      try {
        const row = unwrap(
          await ipc.chat.sendMessage(
            conversationId,
            payload.content,
            payload.replyToId,
            bubble.id,
            payload.media,
            payload.mentionedUserIds,
            payload.waveform,
            payload.setVideoReference,
            bubble.clientMessageId,
          ),
        );
        void refreshConversationList(client);
        // The bubble stays until the list has the row, or the message would blink.
        await refreshReads(client, [queryKeys.chat.messages(conversationId)]);
        store.removePendingMessage(conversationId, bubble.id);
        return row;
      } catch (error) {
        store.updatePendingStatus(bubble.id, 'failed');
        throw error;
      }
    },
  });
