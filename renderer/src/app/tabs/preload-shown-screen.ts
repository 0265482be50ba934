import { preloadLazyComponent } from '@/components/lazy';
import { DASHBOARD_COMPONENTS, PAGE_COMPONENTS } from '@/features/registry';
import { firstClientsQuery } from '@/hooks/use-clients';
import { loadAhead } from '@/lib/query/load-ahead';
import type { QueryClient } from '@/lib/query/view-query';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { isTabType } from '@/lib/tabs/tab-types';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { useAuthStore } from '@/stores/auth-store';
import { useLayoutStore } from '@/stores/layout-store';
import { dashboardRole } from './shell-pages';

/** Loads the screen that a starting window shows, so that it comes with its frame. */
export async function preloadShownScreen(cache: QueryClient): Promise<void> {
  const mode = getWindowMode();
  const type = mode.isDetached ? mode.tabType : activeTabOf(useLayoutStore.getState())?.type;
  if (type === 'client-list') void loadAhead(cache, firstClientsQuery());
  // Without a tab, the window greets with the dashboard.
  if (!type || type === 'dashboard') {
    const { role } = useAuthStore.getState();
    await preloadLazyComponent(DASHBOARD_COMPONENTS[dashboardRole(role)]);
  } else if (isTabType(type)) await preloadLazyComponent(PAGE_COMPONENTS[type]);
}
