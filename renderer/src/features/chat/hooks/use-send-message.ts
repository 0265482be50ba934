import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useMutation } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { useChatStore } from '@/stores/chat-store';
import { bubbleOf, type MessagePayload } from '../lib/message-payload';
import { refreshConversationList } from '../lib/refresh-conversation-list';

/** Shows a bubble at once. A failure marks that bubble, and no other. */
export const useSendMessage = () =>
  useMutation({
    async mutationFn(payload: MessagePayload, { client }) {
      const { conversationId } = payload;
      const store = useChatStore.getState();
      const bubble = bubbleOf(payload, useAuthStore.getState().userId ?? '');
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
