import { releaseAll } from '@shared/core/release';
import { settleDrafts } from '@/lib/editors/close-tabs';
import { editorsOfTabs, holdsDraft } from '@/lib/editors/editor-registry';
import { saveEditors } from '@/lib/editors/save-editors';
import { ipc } from '@/lib/ipc';
import { useLayoutStore } from '@/stores/layout-store';
import { tabLabel } from './tab';

/** A second request while the window opens must not open another. */
const underWay = new Set<string>();

async function moveToWindow(tabId: string): Promise<boolean> {
  const drafts = () => editorsOfTabs([tabId]).filter(holdsDraft);
  const toSave = () => drafts().filter(({ recovery }) => !recovery?.carry);
  // The page ends here and starts fresh in the other window, so its drafts go along or are saved first.
  if (!(await settleDrafts(toSave))) return false;
  const tab = useLayoutStore.getState().tabs[tabId];
  if (!tab) return false;
  const words = () => JSON.stringify(drafts().map(({ recovery }) => recovery?.getDraft()));
  const carry = () => releaseAll(drafts().flatMap(({ recovery }) => recovery?.carry?.() ?? []));
  const [carried, takeBack] = [words(), carry()];
  const opened = await ipc.win.detachTab(tabId, tab.type, { ...tab.params, title: tabLabel(tab) });
  // Once more: the page stayed editable while the window opened. A draft that can't be saved keeps
  // the tab here, and its record must not have a second editor meanwhile.
  const isSaved = opened.success && (await saveEditors(toSave)).length === 0;
  if (!isSaved) {
    takeBack();
    if (opened.success) await ipc.win.closeDetachedTab(tabId);
    return false;
  }
  if (words() !== carried) carry();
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
