import type { Tab, TabRequest } from './tab';

export interface Pane {
  readonly id: string;
  /** Tab ids in display order. */
  readonly tabs: readonly string[];
  readonly activeTabId: string | null;
}

/**
 * Which tabs are open, and where. A tab is in at most one pane; one that is popped out keeps its
 * record and is in none. Every rule below returns its input when nothing changes.
 */
export interface TabLayout {
  readonly tabs: Readonly<Record<string, Tab>>;
  readonly panes: readonly Pane[];
  readonly activePaneId: string;
  readonly detachedTabIds: ReadonlySet<string>;
}

export const EMPTY_LAYOUT: TabLayout = {
  tabs: {},
  panes: [{ id: 'main', tabs: [], activeTabId: null }],
  activePaneId: 'main',
  detachedTabIds: new Set(),
};

export const activePaneOf = ({ panes, activePaneId }: TabLayout): Pane | undefined =>
  panes.find(({ id }) => id === activePaneId) ?? panes[0];

export const activeTabOf = (layout: TabLayout): Tab | undefined =>
  layout.tabs[activePaneOf(layout)?.activeTabId ?? ''];

export const paneOfTab = ({ panes }: TabLayout, tabId: string): Pane | undefined =>
  panes.find(({ tabs }) => tabs.includes(tabId));

const withPane = (layout: TabLayout, paneId: string, change: Partial<Pane>): TabLayout => ({
  ...layout,
  panes: layout.panes.map((pane) => (pane.id === paneId ? { ...pane, ...change } : pane)),
});

const withTab = (layout: TabLayout, tab: Tab): TabLayout => ({
  ...layout,
  tabs: { ...layout.tabs, [tab.id]: tab },
});

function withDetached(layout: TabLayout, tabId: string, isDetached: boolean): TabLayout {
  const others = [...layout.detachedTabIds].filter((id) => id !== tabId);
  return { ...layout, detachedTabIds: new Set(isDetached ? [...others, tabId] : others) };
}

export const setActiveTab = (layout: TabLayout, paneId: string, tabId: string): TabLayout => ({
  ...withPane(layout, paneId, { activeTabId: tabId }),
  activePaneId: paneId,
});

/** Activates a tab where it is, or else at the end of the active pane. */
function show(layout: TabLayout, tabId: string): TabLayout {
  const home = paneOfTab(layout, tabId);
  const pane = home ?? activePaneOf(layout);
  if (!pane) return layout;
  const placed = home ? layout : withPane(layout, pane.id, { tabs: [...pane.tabs, tabId] });
  return setActiveTab(placed, pane.id, tabId);
}

/** Takes a tab out of its pane; the neighbour that moves into its place becomes active. */
function leavePane(layout: TabLayout, tabId: string): TabLayout {
  const pane = paneOfTab(layout, tabId);
  if (!pane) return layout;
  const tabs = pane.tabs.filter((id) => id !== tabId);
  const neighbour = tabs[pane.tabs.indexOf(tabId)] ?? tabs.at(-1) ?? null;
  const activeTabId = pane.activeTabId === tabId ? neighbour : pane.activeTabId;
  return withPane(layout, pane.id, { tabs, activeTabId });
}

export function openTab(layout: TabLayout, request: TabRequest): TabLayout {
  if (layout.detachedTabIds.has(request.id)) return layout;
  const { dirty = false, pinned = false, icon } = layout.tabs[request.id] ?? {};
  // New also where the caller has kept the request: the tab's screen then follows them once more.
  const params = { ...request.params };
  const tab = { ...request, params, icon: request.icon ?? icon, dirty, pinned };
  return show(withTab(layout, tab), tab.id);
}

export function updateTab(
  layout: TabLayout,
  tabId: string,
  change: Partial<Pick<Tab, 'title' | 'dirty' | 'pinned' | 'params'>>,
): TabLayout {
  const tab = layout.tabs[tabId];
  if (!tab) return layout;
  const next = { ...tab, ...change };
  const isSame =
    next.title === tab.title &&
    next.dirty === tab.dirty &&
    next.pinned === tab.pinned &&
    next.params === tab.params;
  return isSame ? layout : withTab(layout, next);
}

export function closeTab(layout: TabLayout, tabId: string): TabLayout {
  const { [tabId]: closed, ...tabs } = layout.tabs;
  if (!closed && !layout.detachedTabIds.has(tabId)) return layout;
  return { ...withDetached(leavePane(layout, tabId), tabId, false), tabs };
}

/** The tabs that "Close all" takes, or with `except` "Close others". */
export const closableTabIds = (layout: TabLayout, except?: string): string[] =>
  Object.values(layout.tabs).flatMap(({ id, pinned }) => (pinned || id === except ? [] : id));

/** Closes the unpinned ones of `tabIds`. Popped-out tabs lose their record, not their window. */
function closeGroup(layout: TabLayout, tabIds: readonly string[]): TabLayout {
  const closing = new Set(tabIds.filter((id) => !layout.tabs[id]?.pinned));
  return {
    ...layout,
    tabs: Object.fromEntries(Object.entries(layout.tabs).filter(([id]) => !closing.has(id))),
    panes: layout.panes.map((pane) => {
      const tabs = pane.tabs.filter((id) => !closing.has(id));
      const activeTabId = tabs.find((id) => id === pane.activeTabId) ?? tabs[0] ?? null;
      return { ...pane, tabs, activeTabId };
    }),
  };
}

/** `among` spares tabs that were opened while the others were being saved. */
export function closeOtherTabs(
  layout: TabLayout,
  tabId: string,
  among: readonly string[] = closableTabIds(layout, tabId),
): TabLayout {
  if (!layout.tabs[tabId]) return layout;
  const closed = closeGroup(layout, among);
  const pane = paneOfTab(closed, tabId);
  return pane ? withPane(closed, pane.id, { activeTabId: tabId }) : closed;
}

export function closeAllTabs(
  layout: TabLayout,
  among: readonly string[] = closableTabIds(layout),
): TabLayout {
  const closed = closeGroup(layout, among);
  const panes = closed.panes.map((pane) => ({ ...pane, activeTabId: pane.tabs[0] ?? null }));
  return { ...closed, panes };
}

export function moveTab(
  layout: TabLayout,
  tabId: string,
  fromPaneId: string,
  toPaneId: string,
  index: number,
): TabLayout {
  const from = paneOfTab(layout, tabId);
  const to = layout.panes.find(({ id }) => id === toPaneId);
  if (from?.id !== fromPaneId || !to || to === from) return layout;
  const rest = from.tabs.filter((id) => id !== tabId);
  const activeTabId = from.activeTabId === tabId ? (rest[0] ?? null) : from.activeTabId;
  const left = withPane(layout, from.id, { tabs: rest, activeTabId });
  const arrived = withPane(left, to.id, { tabs: to.tabs.toSpliced(index, 0, tabId) });
  return setActiveTab(arrived, to.id, tabId);
}

export const reorderTabs = (
  layout: TabLayout,
  paneId: string,
  tabs: readonly string[],
): TabLayout => withPane(layout, paneId, { tabs });

export const detachTab = (layout: TabLayout, tabId: string): TabLayout =>
  layout.tabs[tabId] ? withDetached(leavePane(layout, tabId), tabId, true) : layout;

/** A record that was kept wins over `request`: it has the pin and the title key. */
export function reattachTab(layout: TabLayout, request: TabRequest): TabLayout {
  const back = withDetached(layout, request.id, false);
  return back.tabs[request.id] ? show(back, request.id) : openTab(back, request);
}

/** Activates the tab `step` places on in the active pane, wrapping around. */
export function cycleTab(layout: TabLayout, step: 1 | -1): TabLayout {
  const pane = activePaneOf(layout);
  if (!pane || pane.tabs.length < 2) return layout;
  const next = pane.tabs.at((pane.tabs.indexOf(pane.activeTabId ?? '') + step) % pane.tabs.length);
  return next === undefined ? layout : setActiveTab(layout, pane.id, next);
}
