import { useLayoutStore } from '@/stores/layout-store';

/** Gives the workspace the whole width of the window. */
export function expandClientWorkspace(): void {
  const { sidebarVisible, toggleSidebar } = useLayoutStore.getState();
  if (sidebarVisible) toggleSidebar();
}
