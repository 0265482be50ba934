import { useEffect, useMemo } from 'react';
import type { MessageItem } from '@/lib/chat/view-models';
import { useChatStore } from '@/stores/chat-store';
import { isSuperseded, mergeTimeline } from '../lib/timeline';

/** The loaded messages together with this window's pending bubbles. */
export function useTimeline(conversationId: string, loaded: readonly MessageItem[]) {
  const pending = useChatStore((chat) => chat.getPendingMessages(conversationId));
  // A send can fail here and still have reached the server; its bubble must not come back later.
  useEffect(() => {
    for (const bubble of pending.filter((each) => isSuperseded(each, loaded))) {
      useChatStore.getState().removePendingMessage(conversationId, bubble.id);
    }
  }, [conversationId, pending, loaded]);
  return useMemo(() => mergeTimeline(loaded, pending), [loaded, pending]);
}
