import { useTranslation } from 'react-i18next';
import { SidebarNavItem } from '@/components/layout/sidebar-nav';
import { screenTab } from '@/lib/tabs/tab-requests';
import { openTab, useLayoutStore } from '@/stores/layout-store';

const ENTRIES = [
  { type: 'admin-members', labelKey: 'team.members', icon: 'user-group-2' },
  { type: 'staff-substitutions', labelKey: 'team.substitutions', icon: 'refresh' },
] as const;

/** Marks what the first pane shows, whichever pane has the focus. */
export function TeamSidebar() {
  const { t } = useTranslation();
  const shown = useLayoutStore(({ panes, tabs }) => tabs[panes[0]?.activeTabId ?? '']?.type);
  return (
    <nav aria-label={t('nav.team')} className="p-2">
      {ENTRIES.map(({ type, labelKey, icon }) => (
        <SidebarNavItem
          key={type}
          icon={icon}
          current={type === shown}
          onClick={() => openTab(screenTab(type, labelKey))}
        >
          {t(labelKey)}
        </SidebarNavItem>
      ))}
    </nav>
  );
}
