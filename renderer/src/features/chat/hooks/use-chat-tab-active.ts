/*
 * Reports over IPC whether a chat is in front here, judged by the window's fixed mode when it is
 * detached and by the active tab otherwise.
 */
import { useEffect } from 'react';
import { ipc } from '@/lib/ipc';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { isChatTab } from '@/lib/tabs/tab-types';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { useChatStore } from '@/stores/chat-store';
import { useLayoutStore } from '@/stores/layout-store';

const mode = getWindowMode();

/** Tells the main process whether this window shows a chat; it then holds notifications back. */
export function useChatTabActive(): void {
  const isActive = useLayoutStore((layout) =>
    isChatTab(mode.isDetached ? { type: mode.tabType } : activeTabOf(layout)),
  );
  useEffect(() => {
    ipc.chat.setTabActive(isActive);
    if (isActive) useChatStore.getState().setNewMessageIndicator(false);
  }, [isActive]);
  // Kept apart from the effect above, so that this `false` is sent on unmount and not also before
  // each change.
  useEffect(() => () => ipc.chat.setTabActive(false), []);
}
