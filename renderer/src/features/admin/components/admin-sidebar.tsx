/*
 * Renders the navigation of the administration: the overview, the substitutions and the groups of
 * entries that the user's role may see. A click opens a tab in the layout store, and the type of
 * the active tab in turn decides which entry is marked as current. The entry for contract
 * templates also shows the folder tree beneath it while its tab is active.
 */
import { useTranslation } from 'react-i18next';
import { SidebarNavHeading, SidebarNavItem } from '@/components/layout/sidebar-nav';
import { lazy } from '@/components/lazy';
import {
  ADMIN_OVERVIEW_ITEM,
  type AdminNavItem,
  adminTab,
  isAdminNavItemVisible,
  visibleAdminNav,
} from '@/lib/admin-nav';
import { ROOT } from '@/lib/library/folder-tree';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { screenTab } from '@/lib/tabs/tab-requests';
import { useAuthStore } from '@/stores/auth-store';
import { openTab, useLayoutStore } from '@/stores/layout-store';
import { navigateTemplateLibrary } from '@/stores/library-store';
import { useConsoleWarmUp } from '../hooks/use-console-warm-up';

/**
 * Loaded through a dynamic import; the second argument names the export to take from the module.
 */
const ContractTemplateTree = lazy(() => import('./contract-template-tree'), 'ContractTemplateTree');

export function AdminSidebar() {
  const { t } = useTranslation();
  const role = useAuthStore((state) => state.role);
  // The mark follows the active tab and not the last click, so a tab opened from elsewhere marks
  // its entry too. Without an active tab this is undefined.
  const activeType = useLayoutStore((layout) => activeTabOf(layout)?.type);
  useConsoleWarmUp();
  return (
    <nav aria-label={t('nav.administration')} className="p-2">
      {isAdminNavItemVisible(ADMIN_OVERVIEW_ITEM, role) && (
        <div className="mb-2">
          <Entry item={ADMIN_OVERVIEW_ITEM} current={activeType === ADMIN_OVERVIEW_ITEM.tabType} />
        </div>
      )}
      <SidebarNavItem
        icon="refresh"
        current={activeType === 'staff-substitutions'}
        onClick={() => openTab(screenTab('staff-substitutions', 'team.substitutions'))}
      >
        {t('team.substitutions')}
      </SidebarNavItem>
      {visibleAdminNav(role).map(({ id, labelKey, items }) => (
        <div key={id}>
          <SidebarNavHeading className="uppercase tracking-wide">{t(labelKey)}</SidebarNavHeading>
          {items.map((item) => (
            <Entry key={item.id} item={item} current={activeType === item.tabType} />
          ))}
        </div>
      ))}
    </nav>
  );
}

function Entry({ item, current }: { item: AdminNavItem; current: boolean }) {
  const { t } = useTranslation();
  // This one entry has a place of its own within the tab, which is why it differs both on a click
  // and in what it renders.
  const isLibrary = item.tabType === 'contract-templates';
  function open(): void {
    // Goes to the root folder before the tab opens. This also happens when the tab is already
    // active, so a click on the entry leads back out of a subfolder.
    if (isLibrary) navigateTemplateLibrary('contract', ROOT, true);
    openTab(adminTab(item.id));
  }
  return (
    <>
      <SidebarNavItem icon={item.icon} current={current} onClick={open}>
        {t(item.labelKey)}
      </SidebarNavItem>
      {isLibrary && current && <ContractTemplateTree />}
    </>
  );
}
