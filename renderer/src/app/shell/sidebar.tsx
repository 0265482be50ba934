import { isManagementRole } from '@shared/sdk/staff-roles';
import type { ParseKeys } from 'i18next';
import { useLayoutEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SidebarActionsPlace } from '@/components/layout/sidebar-actions';
import { CustomSelect } from '@/components/ui/custom-select';
import { GlyphButton } from '@/components/ui/glyph-button';
import { SIDEBAR_COMPONENTS } from '@/features/registry';
import { useCompactWindow } from '@/hooks/use-compact-window';
import {
  type ActivitySection,
  hasContextSidebar,
  isLibrarySection,
  LIBRARY_SECTIONS,
  type LibrarySection,
} from '@/lib/tabs/sections';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { screenTab } from '@/lib/tabs/tab-requests';
import { useAuthStore } from '@/stores/auth-store';
import { openTab, useLayoutStore } from '@/stores/layout-store';
import { ProgramLibrarySidebar } from './program-library-sidebar';
import { SidePane } from './side-pane';
import { SidebarContent } from './sidebar-content';

export const SIDEBARS = { 'program-library': ProgramLibrarySidebar, ...SIDEBAR_COMPONENTS };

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
  const visible = useLayoutStore(
    (layout) => layout.sidebarVisible && hasContextSidebar(activeTabOf(layout)),
  );
  const { toggleSidebar, setSidebarWidth } = useLayoutStore.getState();
  const [actionsPlace, setActionsPlace] = useState<HTMLElement | null>(null);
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
        <div ref={setActionsPlace} className="flex gap-1" />
        <GlyphButton
          icon="arrow-left"
          label={t('desktopNav.hideSidebar')}
          onClick={toggleSidebar}
        />
      </header>
      {isLibrarySection(section) && <LibrarySelect section={section} />}
      <SidebarActionsPlace value={actionsPlace}>
        <SidebarContent contents={SIDEBARS} shown={visible ? section : undefined} />
      </SidebarActionsPlace>
    </SidePane>
  );
}

/** Where the sidebar would cover the page, it leaves whenever a tab is shown. Widening restores it. */
function useYieldInCompactWindow(): void {
  const isCompact = useCompactWindow();
  useLayoutEffect(() => {
    if (!isCompact) return;
    const { sidebarVisible } = useLayoutStore.getState();
    const hide = () => useLayoutStore.setState({ sidebarVisible: false });
    hide();
    const unsubscribe = useLayoutStore.subscribe((now, before) => {
      if (now.panes !== before.panes) hide();
    });
    return () => {
      unsubscribe();
      useLayoutStore.setState({ sidebarVisible });
    };
  }, [isCompact]);
}

function LibrarySelect({ section }: { section: LibrarySection }) {
  const { t } = useTranslation();
  const isManagement = useAuthStore(({ role }) => isManagementRole(role));
  const offered = LIBRARY_SECTIONS.filter(
    (entry) => isManagement || entry.section !== 'contract-library',
  );
  return (
    <CustomSelect
      aria-label={t('desktopNav.contentType')}
      placeholder={t('desktopNav.contentType')}
      value={section}
      options={offered.map((entry) => ({ value: entry.section, label: t(entry.titleKey) }))}
      onChange={(chosen) => {
        const entry = offered.find((each) => each.section === chosen);
        if (entry) openTab(screenTab(entry.type, entry.titleKey));
      }}
      className="mx-4 mt-3"
    />
  );
}
