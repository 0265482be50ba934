import { useSyncExternalStore } from 'react';

const MIN_FULL_WIDTH = 1000;

export const isCompactWindow = (): boolean => window.innerWidth < MIN_FULL_WIDTH;

function onResize(listener: () => void): () => void {
  window.addEventListener('resize', listener);
  return () => window.removeEventListener('resize', listener);
}

/** True while the window is too narrow for a sidebar beside the page. */
export const useCompactWindow = (): boolean => useSyncExternalStore(onResize, isCompactWindow);
