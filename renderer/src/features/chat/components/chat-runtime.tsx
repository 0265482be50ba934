import { useEffect } from 'react';
import { useAuthStore } from '@/stores/auth-store';
import { useChatStore } from '@/stores/chat-store';
import { useChatRealtime } from '../hooks/use-chat-realtime';
import { useChatTabActive } from '../hooks/use-chat-tab-active';
import { useRealtimeConnection } from '../hooks/use-realtime-connection';

/** Keeps chat live in a signed-in window, whether or not a chat tab is open. */
export function ChatRuntime() {
  const userId = useAuthStore((auth) => auth.userId);
  return userId ? <AuthenticatedChatRuntime key={userId} userId={userId} /> : null;
}

function AuthenticatedChatRuntime({ userId }: { userId: string }) {
  useChatRealtime();
  useRealtimeConnection(userId);
  useChatTabActive();
  useEffect(() => useChatStore.getState().endSession, []);
  return null;
}
