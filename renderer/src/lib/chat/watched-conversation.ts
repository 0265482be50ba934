import type { Release } from '@shared/core/release';

const lockOf = (conversationId: string) => `watched-conversation:${conversationId}`;

/**
 * Says that the newest message of a conversation is on screen, in a window that has the focus. Every
 * window can see a lock, and it ends with the window that holds it.
 */
export function watchConversation(conversationId: string): Release {
  let release: Release = () => {};
  const isOver = new Promise<void>((resolve) => {
    release = resolve;
  });
  void navigator.locks.request(lockOf(conversationId), { mode: 'shared' }, () => isOver);
  return release;
}

export async function isConversationWatched(conversationId: string): Promise<boolean> {
  const { held = [] } = await navigator.locks.query();
  return held.some(({ name }) => name === lockOf(conversationId));
}
