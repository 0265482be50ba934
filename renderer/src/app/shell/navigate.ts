import { isCompactWindow } from '@/hooks/use-compact-window';
import type { TabRequest } from '@/lib/tabs/tab';
import { screenTab } from '@/lib/tabs/tab-requests';
import { useAuthStore } from '@/stores/auth-store';
import { useLayoutStore } from '@/stores/layout-store';

/** Going to a section also brings back its sidebar, where there is room for it. */
export function navigate(tab: TabRequest): void {
  const { openTab, sidebarVisible, toggleSidebar } = useLayoutStore.getState();
  openTab(tab);
  if (!sidebarVisible && !isCompactWindow()) toggleSidebar();
}

/** A trainer may not see the company's overview. */
export const companyHomeTab = (): TabRequest =>
  useAuthStore.getState().role === 'trainer'
    ? screenTab('admin-members', 'team.members')
    : screenTab('admin-overview', 'desktopNav.company');
