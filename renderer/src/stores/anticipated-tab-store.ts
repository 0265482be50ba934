import { create } from 'zustand';
import type { DrawnExtent } from '@/lib/tabs/drawn-ahead';
import type { Tab, TabRequest } from '@/lib/tabs/tab';
import { whenCalm } from '@/lib/when-calm';
import { onAccountReset } from './account-reset';
import { useLayoutStore } from './layout-store';

interface AnticipatedTab {
  readonly tab: Tab | null;
  readonly extent: DrawnExtent;
}

const NONE: AnticipatedTab = { tab: null, extent: 'screenful' };

/** The tab that is probably opened next. It is drawn out of sight, and then only has to be shown. */
export const useAnticipatedTabStore = create<AnticipatedTab>(() => NONE);
const { getState, setState } = useAnticipatedTabStore;

export const forgetAnticipatedTab = (): void => setState(NONE);

const isOpen = (id: string): boolean => {
  const { tabs, detachedTabIds } = useLayoutStore.getState();
  return id in tabs || detachedTabIds.has(id);
};

/** Resolves once the whole page is drawn, or is no longer wanted. */
export async function anticipateTab(request: TabRequest): Promise<void> {
  if (isOpen(request.id) || getState().tab?.id === request.id) return;
  const tab = { ...request, dirty: false, pinned: false };
  setState({ tab, extent: 'screenful' });
  await whenCalm();
  if (getState().tab !== tab) return;
  setState({ extent: 'whole' });
  await whenCalm();
}

onAccountReset(forgetAnticipatedTab);
// Within the update that opens the tab: closing it must not bring the hidden page back.
useLayoutStore.subscribe(() => {
  const { tab } = getState();
  if (tab && isOpen(tab.id)) forgetAnticipatedTab();
});
