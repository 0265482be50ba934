import type { UsageScreen } from '@shared/usage/screens';
import { create } from 'zustand';

interface UsageOverlayState {
  /** In the order of their opening; the last one is the window's screen. */
  readonly overlays: readonly { readonly id: string; readonly screen: UsageScreen }[];
  push(id: string, screen: UsageScreen): void;
  pop(id: string): void;
}

export const useUsageOverlayStore = create<UsageOverlayState>((set, get) => {
  const without = (id: string) => get().overlays.filter((overlay) => overlay.id !== id);
  return {
    overlays: [],
    push: (id, screen) => set({ overlays: [...without(id), { id, screen }] }),
    pop: (id) => set({ overlays: without(id) }),
  };
});
