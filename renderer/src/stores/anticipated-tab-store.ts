import { create } from 'zustand';
import { onConsentWithdrawn } from '@/lib/query/consent-reset';
import type { DrawingAhead } from '@/lib/tabs/drawn-ahead';
import { layOutAhead } from '@/lib/tabs/lay-out-ahead';
import type { Tab, TabRequest } from '@/lib/tabs/tab';
import { whenCalm } from '@/lib/when-calm';
import { onAccountReset } from './account-reset';
import { useLayoutStore } from './layout-store';

interface AnticipatedTab {
  readonly tab: Tab | null;
  readonly drawing: DrawingAhead;
}

const NONE: AnticipatedTab = { tab: null, drawing: 'anticipation' };

/** The tab that is probably opened next. It is drawn out of sight, and then only has to be shown. */
export const useAnticipatedTabStore = create<AnticipatedTab>(() => NONE);
const { getState, setState } = useAnticipatedTabStore;

export const forgetAnticipatedTab = (): void => setState(NONE);

const isOpen = (id: string): boolean => {
  const { tabs, detachedTabIds } = useLayoutStore.getState();
  return id in tabs || detachedTabIds.has(id);
};

/** Resolves once the page is drawn; false when it is no longer wanted. */
async function draw(request: TabRequest, drawing: DrawingAhead): Promise<boolean> {
  const tab = { ...request, dirty: false, pinned: false };
  setState({ tab, drawing });
  await whenCalm();
  return getState().tab === tab;
}

export async function anticipateTab(request: TabRequest): Promise<void> {
  const { tab: drawn, drawing } = getState();
  const isDrawn = drawn?.id === request.id && drawing !== 'rehearsal';
  if (isDrawn || isOpen(request.id)) return;
  if (await draw(request, 'anticipation')) layOutAhead(request.id);
}

/** Draws a page once, so that the browser has compiled its code before somebody opens such a page. */
export async function rehearseTab(request: TabRequest): Promise<void> {
  if (getState().tab || isOpen(request.id)) return;
  if (await draw(request, 'rehearsal')) forgetAnticipatedTab();
}

onAccountReset(forgetAnticipatedTab);
// Nothing renders a hidden page again, so it would appear with the withdrawn values.
onConsentWithdrawn(forgetAnticipatedTab);
// Within the update that opens the tab: closing it must not bring the hidden page back.
useLayoutStore.subscribe(() => {
  const { tab } = getState();
  if (tab && isOpen(tab.id)) forgetAnticipatedTab();
});
