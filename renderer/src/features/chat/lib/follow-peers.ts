/*
 * Mirrors typing and presence events into the chat store. A typing start sets a timer, a further
 * start renews it, and a stop, a new message or the expiry ends the typing state. The last release
 * clears the timers and both collections.
 */
import { CHAT_TYPING_EXPIRY_MS } from '@shared/chat/catalog';
import type { Release } from '@shared/core/release';
import { ipc } from '@/lib/ipc';
import { useChatStore } from '@/stores/chat-store';

/** Keeps who is typing and who is online. */
export function followPeers(): readonly Release[] {
  // Only actions are used from this snapshot; state read from it later would be stale.
  const store = useChatStore.getState();
  // Keyed by conversation and user, as one person can be typing in two conversations.
  const timers = new Map<string, ReturnType<typeof setTimeout>>();

  function stopTyping(conversationId: string, userId: string): void {
    const key = `${conversationId}:${userId}`;
    clearTimeout(timers.get(key));
    timers.delete(key);
    store.removeTypingUser(conversationId, userId);
  }

  return [
    ipc.chat.onTypingStart(({ conversationId, userId, legacyName }) => {
      const key = `${conversationId}:${userId}`;
      // Without this, the earlier timer would end the typing state while the user is still
      // writing.
      clearTimeout(timers.get(key));
      timers.set(key, setTimeout(stopTyping, CHAT_TYPING_EXPIRY_MS, conversationId, userId));
      store.addTypingUser(conversationId, userId, legacyName ?? null);
    }),
    // The farewell of somebody who has just written may be lost.
    ipc.chat.onNewMessage(({ conversation_id, sender_id }) => {
      if (conversation_id && sender_id) stopTyping(conversation_id, sender_id);
    }),
    ipc.chat.onTypingStop(({ conversationId, userId }) => stopTyping(conversationId, userId)),
    ipc.chat.onPresenceJoin(({ userId }) => store.addOnlineUser(userId)),
    ipc.chat.onPresenceLeave(({ userId }) => store.removeOnlineUser(userId)),
    () => {
      for (const timer of timers.values()) clearTimeout(timer);
      useChatStore.setState({ typingUsers: new Map(), onlineUserIds: new Set() });
    },
  ];
}
