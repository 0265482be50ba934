/*
 * Gathers the contexts of the conversation's mutations that are still pending and lays them over
 * the loaded messages, recomputing when either of the two changes.
 */
import { useMemo } from 'react';
import type { MessageItem } from '@/lib/chat/view-models';
import { queryKeys } from '@/lib/query/keys';
import { useMutationState } from '@/lib/query/view-query';
import { MessagePreview, withPreviews } from '../lib/message-preview';

/** The messages as they will be once the changes on their way have arrived. */
export function useMessagePreviews(
  conversationId: string,
  messages: readonly MessageItem[],
): readonly MessageItem[] {
  const running = useMutationState({
    filters: { mutationKey: queryKeys.chat.messages(conversationId), status: 'pending' },
    // The context may be missing or of another kind, so `instanceof` below picks out the previews.
    select: ({ state }) => state.context,
  });
  return useMemo(
    () =>
      withPreviews(
        messages,
        running.filter((context) => context instanceof MessagePreview),
      ),
    [messages, running],
  );
}
