/*
 * Keeps one timer running for the feature area and client in view. Area and client are picked from
 * the layout store, or from the window mode in a popped-out window, and a change of either one
 * stops the old span and starts the next. While it runs, an interval reports progress to the
 * tracking store.
 */
import type { FeatureArea } from '@shared/analytics/trainer-reports';
import { useEffect } from 'react';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { featureAreaForTab } from '@/lib/tabs/tab-types';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { useActivityTrackingStore } from '@/stores/activity-tracking-store';
import { useLayoutStore } from '@/stores/layout-store';

const TICK_MS = 30_000;

function useFeatureTimer(area: FeatureArea, clientId: string | null): void {
  useEffect(() => {
    const { startTimer, stopTimer, tick } = useActivityTrackingStore.getState();
    const start = () => {
      startTimer(clientId, area);
      tick();
    };
    // What a window builds behind another program is nobody's work.
    if (document.hasFocus()) start();
    else window.addEventListener('focus', start, { once: true });
    const timer = setInterval(tick, TICK_MS);
    return () => {
      // The window may never have had the focus; a leftover listener would later start the timer
      // for a tab that is gone.
      window.removeEventListener('focus', start);
      clearInterval(timer);
      stopTimer();
    };
  }, [area, clientId]);
}

/** Times the area and client of the active tab, or of a popped-out window's one tab. */
export function useActiveTabTracker(mode = getWindowMode()): void {
  const detached = mode.isDetached ? { type: mode.tabType, params: mode.tabParams } : undefined;
  const area = useLayoutStore((layout) =>
    featureAreaForTab((detached ?? activeTabOf(layout))?.type),
  );
  const clientId = useLayoutStore((layout) => (detached ?? activeTabOf(layout))?.params.clientId);
  // Turns a missing and an empty id alike into null, the value for time without a client.
  useFeatureTimer(area, clientId || null);
}
