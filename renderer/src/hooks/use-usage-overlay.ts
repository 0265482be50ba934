import type { UsageScreen } from '@shared/usage/screens';
import { useEffect, useId } from 'react';
import { useUsageOverlayStore } from '@/stores/usage-overlay-store';

/** While an overlay is open, its screen counts instead of the tab beneath it. */
export function useUsageOverlay(screen: UsageScreen, open: boolean): void {
  const id = useId();
  useEffect(() => {
    if (!open) return;
    const { push, pop } = useUsageOverlayStore.getState();
    push(id, screen);
    return () => pop(id);
  }, [id, screen, open]);
}
