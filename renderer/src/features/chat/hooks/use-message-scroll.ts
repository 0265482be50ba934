import { type UIEvent, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { toast } from 'sonner';
import { i18n } from '@/i18n';
import { useViewQuerying } from '@/lib/query/view-activity';
import { useChatStore } from '@/stores/chat-store';
import { decideOnScroll, isAtBottom } from '../lib/scroll-rule';
import type { MessageHistory } from './use-chat-queries';

const geometryOf = (list: Element) => `${list.scrollHeight}/${list.clientHeight}`;

const HIGHLIGHT = { backgroundColor: ['var(--color-accent-surface-strong)', 'transparent'] };

/**
 * Follows the newest message while the user is there, pages in history at the top and jumps to
 * scroll targets. Elsewhere the browser's scroll anchoring holds what is being read in place.
 */
export function useMessageScroll(conversationId: string, history: MessageHistory) {
  const listRef = useRef<HTMLDivElement>(null);
  const hasReachedBottom = useRef(false);
  const follows = useRef(true);
  const followedGeometry = useRef('');
  const [isNearBottom, setIsNearBottom] = useState(true);

  const setFollows = useCallback((flag: boolean) => {
    follows.current = flag;
    setIsNearBottom(flag);
    if (listRef.current) followedGeometry.current = geometryOf(listRef.current);
  }, []);
  const scrollToBottom = useCallback(() => {
    setFollows(true);
    if (listRef.current) listRef.current.scrollTop = listRef.current.scrollHeight;
  }, [setFollows]);

  // Sizes cover every cause at once: a new message, a picture that loads, a growing composer.
  useLayoutEffect(() => {
    const list = listRef.current;
    if (!list) return;
    const observer = new ResizeObserver(() => follows.current && scrollToBottom());
    for (const element of [list, ...list.children]) observer.observe(element);
    return () => observer.disconnect();
  }, [scrollToBottom]);

  function onScroll({ currentTarget: list }: UIEvent<HTMLElement>): void {
    // A change of size is not the user scrolling up; the observer is about to follow it.
    const hasResized = follows.current && geometryOf(list) !== followedGeometry.current;
    if (list.clientHeight === 0 || hasResized) return;
    const decision = decideOnScroll(list, hasReachedBottom.current, history.canLoadOlder);
    hasReachedBottom.current = decision.reachedBottom;
    if (decision.setIsNearBottom !== null) setFollows(decision.setIsNearBottom);
    if (decision.loadOlder) history.loadOlder();
    // At offset 0 the browser doesn't anchor, and older messages would push the text away.
    if (list.scrollTop === 0 && (decision.loadOlder || history.isLoadingOlder)) list.scrollTop = 1;
  }

  // Until its query resumes, a history that was hidden looks settled but may lack the target.
  const isShown = useViewQuerying();
  const targetId = useChatStore(({ pendingScrollToMessage: target }) =>
    target?.conversationId === conversationId ? target.messageId : null,
  );
  useEffect(() => {
    const list = listRef.current;
    if (!targetId || !list || !isShown) return;
    const row = list.querySelector(`[data-message-id="${CSS.escape(targetId)}"]`);
    if (row) {
      row.scrollIntoView({ block: 'center' });
      row.animate(HIGHLIGHT, { duration: 2000, easing: 'ease-in' });
      hasReachedBottom.current = true;
      setFollows(isAtBottom(list));
    } else {
      if (!history.isSettled) return;
      // Doubling finds a message from years ago in a few queries.
      if (history.canLoadOlder) return history.loadOlder(history.messages.length);
      toast.info(i18n.t('chat.messageNotFound'));
    }
    useChatStore.getState().setPendingScrollToMessage(null);
  });

  // Not while the list is still on its way to another message.
  const isShowing = history.messages.length > 0 && targetId === null;
  const showsNewest = isNearBottom && isShowing;
  return { listRef, onScroll, isNearBottom, showsNewest, scrollToBottom };
}

export type MessageScroll = ReturnType<typeof useMessageScroll>;
