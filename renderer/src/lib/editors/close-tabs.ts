import { closableTabIds } from '@/lib/tabs/tab-layout';
import { useLayoutStore } from '@/stores/layout-store';
import { askToDiscard, editorCloseRecoveryActive } from './close-recovery';
import { type Editor, editorsOfTabs } from './editor-registry';
import { saveEditors, withdrawRefusals } from './save-editors';

let isLeased = false;

/** During a sign-out the lease alone saves: nothing closes and no dialog opens on the inert page. */
export function setLogoutSaveLease(active: boolean): void {
  isLeased = active;
}

/** Resolves true once the group's drafts are saved or the user has discarded them. */
export async function settleDrafts(group: () => readonly Editor[]): Promise<boolean> {
  if (isLeased || editorCloseRecoveryActive()) return false;
  const unsaved = await saveEditors(group);
  if (unsaved.length === 0) return true;
  const isDiscarded = !isLeased && (await askToDiscard(unsaved));
  if (isDiscarded) withdrawRefusals(unsaved);
  return isDiscarded;
}

export const settleTabs = (tabIds: readonly string[]): Promise<boolean> =>
  settleDrafts(() => editorsOfTabs(tabIds));

export async function requestCloseTab(tabId: string): Promise<void> {
  if (await settleTabs([tabId])) useLayoutStore.getState().closeTab(tabId);
}

export async function requestCloseOtherTabs(tabId: string): Promise<void> {
  const group = closableTabIds(useLayoutStore.getState(), tabId);
  if (await settleTabs(group)) useLayoutStore.getState().closeOtherTabs(tabId, group);
}

export async function requestCloseAllTabs(): Promise<void> {
  const group = closableTabIds(useLayoutStore.getState());
  if (await settleTabs(group)) useLayoutStore.getState().closeAllTabs(group);
}
