import type { TabErrand } from '@shared/bridge/members/tabs';
import { create } from 'zustand';
import { showErrorToast } from '@/lib/feedback';
import { ignoreRestOfDoubleClick } from '@/lib/input/double-click';
import { ipc, unwrap } from '@/lib/ipc';
import { parseSavedLayout, type SavedLayout } from '@/lib/tabs/saved-layout';
import { type ActivitySection, sectionForTab } from '@/lib/tabs/sections';
import { adoptTab, type TabParams, type TabRequest } from '@/lib/tabs/tab';
import * as rules from '@/lib/tabs/tab-layout';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { onAccountReset } from './account-reset';
import { accountStorage } from './account-storage';
import { useCalendarNavigationStore } from './calendar-navigation-store';
import { useChatStore } from './chat-store';
import { useClientDetailUiStore } from './client-detail-ui-store';
import { useCreateRequestStore } from './create-request-store';

export type RightSidebarSection = SavedLayout['rightSidebarSection'];

interface Layout extends rules.TabLayout, Readonly<Omit<SavedLayout, keyof rules.TabLayout>> {
  readonly activeSection: ActivitySection;
}

export interface LayoutState extends Layout {
  /**
   * The one way to go to another screen. A tab that another window shows opens there, and all that
   * a popped-out window opens in the main window. The errand goes with it.
   */
  openTab(tab: TabRequest, errand?: TabErrand): void;
  /**
   * Drops the tab's drafts; a popped-out tab's window closes. What the user closes goes through
   * `requestCloseTab` instead.
   */
  closeTab(tabId: string): void;
  closeOtherTabs(tabId: string, among?: readonly string[]): void;
  closeAllTabs(among?: readonly string[]): void;
  setActiveTab(paneId: string, tabId: string): void;
  cycleTab(step: 1 | -1): void;
  setTabDirty(tabId: string, dirty: boolean): void;
  setTabTitle(tabId: string, title: string): void;
  forgetTabParams(tabId: string): void;
  pinTab(tabId: string): void;
  unpinTab(tabId: string): void;
  moveTab(tabId: string, fromPaneId: string, toPaneId: string, index: number): void;
  reorderTabs(paneId: string, tabIds: readonly string[]): void;
  detachTab(tabId: string): void;
  reattachTab(tabId: string, tabType: string, tabParams: TabParams, title: string): void;

  setActiveSection(section: ActivitySection): void;
  toggleSidebar(): void;
  setSidebarWidth(width: number): void;
  toggleRightSidebar(): void;
  setRightSidebarSection(section: RightSidebarSection): void;
  setRightSidebarWidth(width: number): void;
  toggleBottomPanel(): void;
  setBottomPanelHeight(height: number): void;
}

const STORAGE_KEY = 'quorvandel-layout';

const INITIAL: Layout = {
  ...rules.EMPTY_LAYOUT,
  activeSection: sectionForTab(undefined),
  sidebarVisible: true,
  sidebarWidth: 260,
  rightSidebarVisible: false,
  rightSidebarWidth: 320,
  rightSidebarSection: 'ai',
  bottomPanelVisible: false,
  bottomPanelHeight: 200,
};

const mode = getWindowMode();
/** All windows share one storage, and the layout in it is the main window's. Titles name clients. */
const isMainWindow = !mode.isDetached;

function restoredLayout(): Layout {
  const saved = parseSavedLayout(accountStorage.getItem(STORAGE_KEY) ?? '');
  const layout = { ...INITIAL, ...saved };
  return { ...layout, activeSection: sectionForTab(rules.activeTabOf(layout)) };
}

const save = ({ detachedTabIds: _, ...layout }: Layout): void =>
  accountStorage.setItem(STORAGE_KEY, JSON.stringify(layout));

async function openInOtherWindow(tab: TabRequest, errand?: TabErrand): Promise<void> {
  try {
    unwrap(await ipc.win.openTabInMain({ ...tab, errand }));
  } catch (error) {
    showErrorToast(error);
  }
}

/** For the window that shows the tab. */
export function runErrand(
  { create, panel, day, messageId }: TabErrand = {},
  { clientId, conversationId }: TabParams,
): void {
  if (create) useCreateRequestStore.getState().requestCreate(create);
  if (panel && clientId) {
    if (day) useCalendarNavigationStore.getState().request({ clientId, panelId: panel, ...day });
    useClientDetailUiStore.getState().requestPanelFocus(clientId, panel);
  }
  if (messageId && conversationId)
    useChatStore.getState().setPendingScrollToMessage({ conversationId, messageId });
}

/** Which screens are open, and what the frame around them shows. It holds no server data. */
export const useLayoutStore = create<LayoutState>((set, get) => {
  /** Turns a rule into an action. The section follows the active tab within the same update. */
  const apply =
    <Args extends unknown[]>(rule: (layout: rules.TabLayout, ...args: Args) => rules.TabLayout) =>
    (...args: Args): void => {
      const before = get();
      const after = rule(before, ...args);
      if (after === before) return;
      const tab = rules.activeTabOf(after);
      const hasMoved = tab !== rules.activeTabOf(before);
      set(hasMoved ? { ...after, activeSection: sectionForTab(tab) } : after);
    };
  const updateTab = apply(rules.updateTab);
  const openHere = apply(rules.openTab);

  return {
    ...INITIAL,
    openTab(tab, errand) {
      if (!isMainWindow || get().detachedTabIds.has(tab.id)) {
        // It comes back with what its window has shown last.
        updateTab(tab.id, { params: tab.params });
        return void openInOtherWindow(tab, errand);
      }
      ignoreRestOfDoubleClick();
      openHere(tab);
      runErrand(errand, tab.params);
    },
    closeTab(tabId) {
      const hasWindow = mode.isDetached ? mode.tabId === tabId : get().detachedTabIds.has(tabId);
      // At worst the window stays until the user closes it.
      if (hasWindow) ipc.win.closeDetachedTab(tabId).catch(() => {});
      apply(rules.closeTab)(tabId);
    },
    closeOtherTabs: apply(rules.closeOtherTabs),
    closeAllTabs: apply(rules.closeAllTabs),
    setActiveTab: apply(rules.setActiveTab),
    cycleTab: apply(rules.cycleTab),
    setTabDirty: (tabId, dirty) => updateTab(tabId, { dirty }),
    setTabTitle: (tabId, title) => updateTab(tabId, { title }),
    forgetTabParams: (tabId) => updateTab(tabId, { params: {} }),
    pinTab: (tabId) => updateTab(tabId, { pinned: true }),
    unpinTab: (tabId) => updateTab(tabId, { pinned: false }),
    moveTab: apply(rules.moveTab),
    reorderTabs: apply(rules.reorderTabs),
    detachTab: apply(rules.detachTab),
    reattachTab: (id, type, params, title) =>
      apply(rules.reattachTab)(adoptTab({ id, type, params, title })),

    setActiveSection: (activeSection) => set({ activeSection }),
    toggleSidebar: () => set({ sidebarVisible: !get().sidebarVisible }),
    setSidebarWidth: (sidebarWidth) => set({ sidebarWidth }),
    toggleRightSidebar: () => set({ rightSidebarVisible: !get().rightSidebarVisible }),
    setRightSidebarSection: (rightSidebarSection) => set({ rightSidebarSection }),
    setRightSidebarWidth: (rightSidebarWidth) => set({ rightSidebarWidth }),
    toggleBottomPanel: () => set({ bottomPanelVisible: !get().bottomPanelVisible }),
    setBottomPanelHeight: (bottomPanelHeight) => set({ bottomPanelHeight }),
  };
});

if (isMainWindow) {
  useLayoutStore.subscribe(save);
  // Only this window writes the item, so it changes just once: when the storage opens.
  window.addEventListener('storage', ({ key }) => {
    if (key === STORAGE_KEY) useLayoutStore.setState(restoredLayout());
  });
}
onAccountReset(() => useLayoutStore.setState(INITIAL));

/** For event handlers, which need no subscription. */
export const openTab: LayoutState['openTab'] = (...request) =>
  useLayoutStore.getState().openTab(...request);

/** An open tab of this window, which may be a popped-out one. */
export const shownTab = (tabId: string): { readonly title: string } | undefined =>
  mode.isDetached && mode.tabId === tabId ? mode : useLayoutStore.getState().tabs[tabId];

export const useActiveTab = () => useLayoutStore(rules.activeTabOf);
