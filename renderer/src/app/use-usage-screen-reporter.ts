/*
 * Derives the window's screen and tab from three stores and hands changes to usage reporting and
 * navigation timing. A boot screen comes first, then the last overlay, then the detached or active
 * tab. Effects report what React has committed, while a subscription of its own marks the start of
 * a navigation straight from the store's notification, so that a timing does not begin with the
 * render it measures.
 */
import { releaseAll } from '@shared/core/release';
import type { UsageScreen } from '@shared/usage/screens';
import { useEffect, useLayoutEffect, useSyncExternalStore } from 'react';
import { useCompanyId } from '@/hooks/use-company-id';
import type { TabParams } from '@/lib/tabs/tab';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import {
  beginDesktopNavigation,
  desktopScreenCommitted,
  onDesktopPerformanceEnabled,
} from '@/lib/telemetry';
import { usageScreen } from '@/lib/usage/reporting';
import { usageScreenForTab } from '@/lib/usage/tab-screens';
import { useAuthStore } from '@/stores/auth-store';
import { useClientDetailUiStore } from '@/stores/client-detail-ui-store';
import { useLayoutStore } from '@/stores/layout-store';
import { useUsageOverlayStore } from '@/stores/usage-overlay-store';

interface DetachedTab {
  readonly type: string;
  readonly params: TabParams;
}

/**
 * Kept at module level: a function made anew in each render would make `useSyncExternalStore`
 * subscribe again every time.
 */
const subscribe = (listener: () => void) =>
  releaseAll(
    [useLayoutStore, useClientDetailUiStore, useUsageOverlayStore].map((store) =>
      store.subscribe(listener),
    ),
  );

function shownScreen(detachedTab: DetachedTab | undefined): UsageScreen {
  // The last overlay in the list wins over the tab, in a detached window too.
  const overlay = useUsageOverlayStore.getState().overlays.at(-1);
  if (overlay) return overlay.screen;
  const tab = detachedTab ?? activeTabOf(useLayoutStore.getState());
  if (!tab) return 'home';
  const { selectedSections } = useClientDetailUiStore.getState();
  const clientSection = selectedSections[tab.params.clientId ?? ''];
  return usageScreenForTab(tab.type, tab.params, { clientSection });
}

/** Tells two tabs of the same screen apart. */
const shownTab = (detachedTab: DetachedTab | undefined): string =>
  detachedTab?.type ?? activeTabOf(useLayoutStore.getState())?.id ?? 'home';

/** Reports the window's screen, for usage and for navigation timings. Mounted once per window. */
export function useUsageScreenReporter(
  bootScreen: UsageScreen | undefined,
  detachedTab?: DetachedTab,
): void {
  const screen = useSyncExternalStore(subscribe, () => bootScreen ?? shownScreen(detachedTab));
  const tab = useSyncExternalStore(subscribe, () => shownTab(detachedTab));
  const userId = useAuthStore((state) => state.userId);
  const companyId = useCompanyId();

  // biome-ignore lint/correctness/useExhaustiveDependencies: another tab of the same screen is a navigation too
  useLayoutEffect(() => desktopScreenCommitted(screen), [screen, tab]);

  useEffect(
    () =>
      onDesktopPerformanceEnabled(() => {
        // Joins tab and screen, so another section within one tab counts as well as another tab of
        // the same screen. With nothing open it is `home:home`.
        const place = () => `${shownTab(detachedTab)}:${bootScreen ?? shownScreen(detachedTab)}`;
        let before = place();
        return subscribe(() => {
          const now = place();
          // The stores also notify about changes that leave the place as it was; those must not
          // start a timing.
          if (now !== before) beginDesktopNavigation();
          before = now;
        });
      }),
    [bootScreen, detachedTab],
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: the main process forgets the screen with the account
  useEffect(() => usageScreen(screen), [screen, userId, companyId]);
}
