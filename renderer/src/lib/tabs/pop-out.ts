import { settleTabs } from '@/lib/editors/close-tabs';
import { editorsOfTabs } from '@/lib/editors/editor-registry';
import { saveEditors } from '@/lib/editors/save-editors';
import { ipc } from '@/lib/ipc';
import { useLayoutStore } from '@/stores/layout-store';
import { tabLabel } from './tab';

/** A second request while the window opens must not open another. */
const underWay = new Set<string>();

async function moveToWindow(tabId: string): Promise<boolean> {
  // The page ends here and starts fresh in the other window, so its drafts have to be saved first.
  if (!(await settleTabs([tabId]))) return false;
  const tab = useLayoutStore.getState().tabs[tabId];
  if (!tab) return false;
  const opened = await ipc.win.detachTab(tabId, tab.type, { ...tab.params, title: tabLabel(tab) });
  if (!opened.success) return false;
  // Once more: the page stayed editable while the window opened. A draft that can't be saved keeps
  // the tab here, and its record must not have a second editor meanwhile.
  const unsaved = await saveEditors(() => editorsOfTabs([tabId]));
  if (unsaved.length > 0) {
    await ipc.win.closeDetachedTab(tabId);
    return false;
  }
  useLayoutStore.getState().detachTab(tabId);
  return true;
}

/** Resolves true when the tab now lives in a window of its own. */
export async function popOutTab(tabId: string): Promise<boolean> {
  if (underWay.has(tabId) || useLayoutStore.getState().detachedTabIds.has(tabId)) return false;
  underWay.add(tabId);
  try {
    return await moveToWindow(tabId);
  } finally {
    underWay.delete(tabId);
  }
}

/** Closes a popped-out window, which returns its tab to the main window. */
export async function popBackTab(windowId: number | undefined): Promise<void> {
  if (windowId !== undefined) await ipc.win.reattachTab(windowId);
}
