import { useEffect } from 'react';
import { ipc } from '@/lib/ipc';
import { adoptTab } from '@/lib/tabs/tab';
import { useLayoutStore } from '@/stores/layout-store';

/** Keeps the main window in step with its popped-out windows: what they open, rename and return. */
export function useTabReattachListener(): void {
  useEffect(() => {
    const layout = useLayoutStore.getState();
    let isMounted = true;
    // After a reload the windows are still there, but the page has forgotten them.
    void ipc.win.getDetachedTabs().then((result) => {
      if (!isMounted || !result.success) return;
      const ids = (result.data ?? []).map(({ tabId }) => tabId);
      for (const id of ids) layout.detachTab(id);
      // Also those whose record "Close others" has taken: they must not open a second time.
      useLayoutStore.setState((now) => ({
        detachedTabIds: new Set([...now.detachedTabIds, ...ids]),
      }));
    });
    const releases = [
      ipc.win.onTabOpen((tab) => layout.openTab(adoptTab(tab), tab.errand)),
      ipc.win.onTabTitleChanged(({ tabId, title }) => layout.setTabTitle(tabId, title)),
      ipc.win.onTabClosed(({ tabId }) => {
        // A tab whose pop-out was cancelled has stayed in its pane.
        if (useLayoutStore.getState().detachedTabIds.has(tabId)) layout.closeTab(tabId);
      }),
      ipc.win.onTabReattach(({ tabId, tabType, tabParams: { title, ...params } }) =>
        layout.reattachTab(tabId, tabType, params, title ?? tabType),
      ),
    ];
    return () => {
      isMounted = false;
      for (const release of releases) release();
    };
  }, []);
}
