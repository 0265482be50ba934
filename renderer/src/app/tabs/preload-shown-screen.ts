import { preloadLazyComponent } from '@/components/lazy';
import { DASHBOARD_COMPONENTS, PAGE_COMPONENTS } from '@/features/registry';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { isTabType } from '@/lib/tabs/tab-types';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { useAuthStore } from '@/stores/auth-store';
import { useLayoutStore } from '@/stores/layout-store';
import { dashboardRole } from './shell-pages';

/** Loads the code of the screen that a starting window shows, so that it comes with its frame. */
export async function preloadShownScreen(): Promise<void> {
  const mode = getWindowMode();
  const type = mode.isDetached ? mode.tabType : activeTabOf(useLayoutStore.getState())?.type;
  // Without a tab, the window greets with the dashboard.
  if (!type || type === 'dashboard') {
    const { role } = useAuthStore.getState();
    await preloadLazyComponent(DASHBOARD_COMPONENTS[dashboardRole(role)]);
  } else if (isTabType(type)) await preloadLazyComponent(PAGE_COMPONENTS[type]);
}
