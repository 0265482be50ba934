import { CHAT_TYPING_THROTTLE_MS } from '@shared/chat/catalog';
import { useEffect, useMemo } from 'react';
import { ipc } from '@/lib/ipc';

/** Tells the others that the user is typing. A lost notice is not worth a message. */
export function useTypingNotice(conversationId: string) {
  const notice = useMemo(() => {
    let announcedAt: number | undefined;
    return {
      start(): void {
        if (announcedAt !== undefined && Date.now() - announcedAt < CHAT_TYPING_THROTTLE_MS) return;
        announcedAt = Date.now();
        ipc.chat.sendTypingStart(conversationId).catch(() => {});
      },
      stop(): void {
        if (announcedAt === undefined) return;
        announcedAt = undefined;
        ipc.chat.sendTypingStop(conversationId).catch(() => {});
      },
    };
  }, [conversationId]);
  useEffect(() => notice.stop, [notice]);
  return notice;
}
