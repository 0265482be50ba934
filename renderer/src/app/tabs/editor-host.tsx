/*
 * Draws the active pane: its tab bar, the library choice and a panel for each of its tabs, of
 * which only the active one is visible. Tabs come from the layout store, and one more may come
 * from the anticipated-tab store to be rendered out of sight. Without tabs, either the dashboard
 * or a hint fills the space, depending on whether the window has had a tab yet.
 */
import { Activity, memo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FirstVisitPanel } from '@/components/layout/first-visit-panel';
import { Button } from '@/components/ui/button';
import { NoticeState } from '@/components/ui/notice-state';
import { DrawnAhead } from '@/lib/tabs/drawn-ahead';
import type { Tab } from '@/lib/tabs/tab';
import { activePaneOf, type Pane } from '@/lib/tabs/tab-layout';
import { screenTab } from '@/lib/tabs/tab-requests';
import { useAnticipatedTabStore } from '@/stores/anticipated-tab-store';
import { openTab, useLayoutStore } from '@/stores/layout-store';
import { PageLibrarySelect } from '../shell/library-select';
import { TabBar } from './tab-bar';
import { TabContent } from './tab-content';
import { useFocusOfTab } from './use-focus-of-tab';

/**
 * Never enters the layout store, so it appears in no bar. As a module constant it stays the same
 * object, which lets the memoised `TabContent` skip renders.
 */
const START_TAB: Tab = {
  id: 'dashboard',
  type: 'dashboard',
  title: '',
  params: {},
  dirty: false,
  pinned: false,
};

/** The centre of the main window: the tabs of the active pane above their pages. */
export function EditorHost() {
  const pane = useLayoutStore(activePaneOf);
  const hasTabs = Boolean(pane?.tabs.length);
  // A window that starts without tabs greets with the dashboard, until the first one opens.
  const [isAtStart, setAtStart] = useState(!hasTabs);
  // Setting state during render makes React render again before it goes on to the children. The
  // check of `isAtStart` ends that after one round. The flag never returns to true, so closing the
  // last tab shows the hint and not the dashboard.
  if (hasTabs && isAtStart) setAtStart(false);
  if (!pane) return null;
  return (
    <div className="flex min-h-0 flex-1 flex-col">
      <TabBar paneId={pane.id} />
      <PageLibrarySelect />
      <main className="relative isolate min-h-0 flex-1 bg-surface-1">
        {!hasTabs && (isAtStart ? <StartPage /> : <NoOpenTabs />)}
        <PaneTabContent pane={pane} />
      </main>
    </div>
  );
}

function PaneTabContent({ pane }: { pane: Pane }) {
  const tabs = useLayoutStore((layout) => layout.tabs);
  const { tab: anticipated, drawing } = useAnticipatedTabStore();
  // Ids without an entry in `tabs` are dropped. The sort below goes by id: a bar that reads c, a,
  // b still renders a, b, c, and dragging a tab changes nothing in the document order. The key is
  // the tab's id too, so an anticipated tab that opens under the same id can keep its rendered
  // page.
  const open = pane.tabs.flatMap((id) => tabs[id] ?? []);
  // Not in the order of the bar: an element that moves in the document loses its scroll position.
  return [...open, ...(anticipated ? [anticipated] : [])]
    .sort((a, b) => (a.id < b.id ? -1 : 1))
    .map((tab) => (
      <Activity key={tab.id} mode={tab === anticipated ? 'hidden' : 'visible'}>
        <DrawnAhead value={tab === anticipated ? drawing : null}>
          <TabPanel tab={tab} active={tab.id === pane.activeTabId} ahead={tab === anticipated} />
        </DrawnAhead>
      </Activity>
    ));
}

interface TabPanelProps {
  /**
   * Must keep its identity while unchanged, or the memo on the panel has no effect.
   */
  tab: Tab;
  active: boolean;
  /** Drawn out of sight, as complete as if it were active. */
  ahead: boolean;
}

/**
 * Inactive panels are hidden, not removed, which keeps their form input and other state. A switch
 * changes `active` for two panels, and the memo spares the rest. The page is handed over as a
 * function, so that `FirstVisitPanel` decides when it is first created. The label refers to the
 * element id `tab:` plus the tab id, which `SortableTab` sets; both must change together.
 */
const TabPanel = memo(function TabPanel({ tab, active, ahead }: TabPanelProps) {
  const panel = useRef<HTMLDivElement>(null);
  useFocusOfTab(panel, active);
  return (
    <FirstVisitPanel active={active || ahead}>
      {() => (
        <div ref={panel} data-keeps-layout hidden={!active} className="absolute inset-0">
          <div
            role="tabpanel"
            aria-labelledby={`tab:${tab.id}`}
            tabIndex={-1}
            className="absolute inset-0 overflow-y-auto outline-none"
          >
            <TabContent tab={tab} />
          </div>
        </div>
      )}
    </FirstVisitPanel>
  );
});

function StartPage() {
  return (
    <div className="absolute inset-0">
      <TabContent tab={START_TAB} />
    </div>
  );
}

/**
 * Shown once a window has had tabs and lost them all.
 */
function NoOpenTabs() {
  const { t } = useTranslation();
  return (
    <NoticeState
      icon="users"
      title={t('shell.emptyEditor.title')}
      description={t('shell.emptyEditor.hint')}
      action={
        <Button onClick={() => openTab(screenTab('client-list', 'nav.clients'))}>
          {t('shell.emptyEditor.openClients')}
        </Button>
      }
      className="h-full justify-center"
    />
  );
}
