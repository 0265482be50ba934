import { useTranslation } from 'react-i18next';
import { SidebarNavItem } from '@/components/layout/sidebar-nav';
import { screenTab } from '@/lib/tabs/tab-requests';
import { openTab, useLayoutStore } from '@/stores/layout-store';

const ENTRIES = [
  { type: 'admin-members', labelKey: 'team.members', icon: 'user-group-2' },
  { type: 'staff-substitutions', labelKey: 'team.substitutions', icon: 'refresh' },
] as const;

function open({ type, labelKey }: (typeof ENTRIES)[number]): void {
  openTab(screenTab(type, labelKey));
  // Both pages are the console's too, whose sidebar would take this one's place.
  useLayoutStore.getState().setActiveSection('team');
}

/** Marks what the first pane shows, whichever pane has the focus. */
export function TeamSidebar() {
  const { t } = useTranslation();
  const shown = useLayoutStore(({ panes, tabs }) => tabs[panes[0]?.activeTabId ?? '']?.type);
  return (
    <nav aria-label={t('nav.team')} className="p-2">
      {ENTRIES.map((entry) => (
        <SidebarNavItem
          key={entry.type}
          icon={entry.icon}
          current={entry.type === shown}
          onClick={() => open(entry)}
        >
          {t(entry.labelKey)}
        </SidebarNavItem>
      ))}
    </nav>
  );
}
