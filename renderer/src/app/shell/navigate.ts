import { isCompactWindow } from '@/hooks/use-compact-window';
import { sectionForTab } from '@/lib/tabs/sections';
import type { TabRequest } from '@/lib/tabs/tab';
import { screenTab } from '@/lib/tabs/tab-requests';
import { useAuthStore } from '@/stores/auth-store';
import { useLayoutStore } from '@/stores/layout-store';

/** Going to a section also brings back its sidebar, where there is room for it. */
export function navigate(tab: TabRequest, section = sectionForTab(tab)): void {
  const { detachedTabIds, openTab, setActiveSection, sidebarVisible, toggleSidebar } =
    useLayoutStore.getState();
  openTab(tab);
  // Another window shows it, and this one what it showed before.
  if (detachedTabIds.has(tab.id)) return;
  setActiveSection(section);
  if (!sidebarVisible && !isCompactWindow()) toggleSidebar();
}

/** A trainer may not see the company's overview. */
export const companyHomeTab = (): TabRequest =>
  useAuthStore.getState().role === 'trainer'
    ? screenTab('admin-members', 'team.members')
    : screenTab('admin-overview', 'desktopNav.company');
