/*
 * Shows the list that belongs to the active section, in a pane to the left of the editor. The
 * layout store supplies section, width and visibility, and the same section name picks both the
 * title and the entry in SIDEBARS. Library sections share one title and get a select for changing
 * between them. In a narrow window a hook at the end closes the pane when tabs change and puts the
 * earlier state back once there is room.
 */
import type { ParseKeys } from 'i18next';
import { useLayoutEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { SidebarActionsPlace, useActionsPlace } from '@/components/layout/sidebar-actions';
import { GlyphButton } from '@/components/ui/glyph-button';
import { SIDEBAR_COMPONENTS } from '@/features/registry';
import { useCompactWindow } from '@/hooks/use-compact-window';
import { type ActivitySection, hasContextSidebar, isLibrarySection } from '@/lib/tabs/sections';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { useLayoutStore } from '@/stores/layout-store';
import { LibrarySelect } from './library-select';
import { ProgramLibrarySidebar } from './program-library-sidebar';
import { SidePane } from './side-pane';
import { SidebarContent } from './sidebar-content';

/**
 * Keys are section names. An entry of the same name in SIDEBAR_COMPONENTS would win over the one
 * written here, because it is spread last.
 */
export const SIDEBARS = { 'program-library': ProgramLibrarySidebar, ...SIDEBAR_COMPONENTS };

/**
 * Sections may be absent: library sections take their title elsewhere, and one without an entry
 * gets an empty title.
 */
const TITLE_KEYS: { readonly [Section in ActivitySection]?: ParseKeys } = {
  clients: 'nav.clients',
  tasks: 'nav.tasks',
  chat: 'nav.chat',
  analytics: 'nav.analytics',
  team: 'nav.team',
  settings: 'nav.settings',
  admin: 'nav.administration',
};

/** The list to choose from, beside the page that shows the choice. */
export function Sidebar() {
  const { t } = useTranslation();
  const section = useLayoutStore((layout) => layout.activeSection);
  const width = useLayoutStore((layout) => layout.sidebarWidth);
  // Two conditions, and only the first is the user's choice. A tab without a context sidebar hides
  // the pane but leaves the stored flag alone, so the pane returns with the next tab that has one.
  const visible = useLayoutStore(
    (layout) => layout.sidebarVisible && hasContextSidebar(activeTabOf(layout)),
  );
  const { toggleSidebar, setSidebarWidth } = useLayoutStore.getState();
  // The empty div in the header goes to takeIn as its ref, and place is provided to the contents
  // below, which connects the two without props through SidebarContent.
  const { place, takeIn } = useActionsPlace(false);
  useYieldInCompactWindow();

  const titleKey = isLibrarySection(section) ? 'desktopNav.library' : TITLE_KEYS[section];
  const title = titleKey ? t(titleKey) : '';
  return (
    <SidePane
      side="left"
      label={title}
      visible={visible}
      width={width}
      onResize={setSidebarWidth}
      onDismiss={toggleSidebar}
    >
      <header className="flex h-9 shrink-0 items-center gap-1 border-hairline border-b pr-3 pl-4">
        <h2 className="mr-auto truncate font-semibold">{title}</h2>
        <div ref={takeIn} className="*:flex *:gap-1" />
        <GlyphButton
          icon="arrow-left"
          label={t('desktopNav.hideSidebar')}
          onClick={toggleSidebar}
        />
      </header>
      {isLibrarySection(section) && <LibrarySelect className="mx-4 mt-3" />}
      <SidebarActionsPlace value={place}>
        <SidebarContent contents={SIDEBARS} shown={visible ? section : undefined} />
      </SidebarActionsPlace>
    </SidePane>
  );
}

/** Where the sidebar would cover the page, it leaves whenever a tab is shown. Widening restores it. */
function useYieldInCompactWindow(): void {
  const isCompact = useCompactWindow();
  // A layout effect runs before the browser paints, so the pane does not flash over the page when
  // the window becomes narrow.
  useLayoutEffect(() => {
    if (!isCompact) return;
    // Read before the first hide, otherwise the cleanup would restore false.
    const { sidebarVisible } = useLayoutStore.getState();
    const hide = () => useLayoutStore.setState({ sidebarVisible: false });
    hide();
    // The comparison is by reference. Hiding sets only sidebarVisible and leaves panes as it was,
    // so the listener does not set itself off again.
    const unsubscribe = useLayoutStore.subscribe((now, before) => {
      if (now.panes !== before.panes) hide();
    });
    // Restores the value from before the window became narrow, whatever was toggled since. It also
    // runs when the sidebar unmounts in a narrow window.
    return () => {
      unsubscribe();
      useLayoutStore.setState({ sidebarVisible });
    };
  }, [isCompact]);
}
