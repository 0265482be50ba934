import { useCallback, useState, useSyncExternalStore } from 'react';

const NARROW = '(width < 1000px)';

function subscribe(onChange: () => void): () => void {
  const query = window.matchMedia(NARROW);
  query.addEventListener('change', onChange);
  return () => query.removeEventListener('change', onChange);
}

const isNarrowNow = (): boolean => window.matchMedia(NARROW).matches;

export interface SidebarState {
  readonly isVisible: boolean;
  readonly isOverlay: boolean;
  toggle(): void;
  /** To be called when something was chosen in it: it goes if it would hide that. */
  yieldToPage(): void;
}

/** The sidebar stands beside the page; in a narrow window it lies over it while it is needed. */
export function useSidebar(hasPage: boolean): SidebarState {
  const isOverlay = useSyncExternalStore(subscribe, isNarrowNow) && hasPage;
  const [chosen, setChosen] = useState<{ isOverlay: boolean; isVisible: boolean }>();
  // What was chosen counts for the width it was chosen in.
  const isVisible = chosen?.isOverlay === isOverlay ? chosen.isVisible : !isOverlay;
  return {
    isVisible,
    isOverlay,
    toggle: () => setChosen({ isOverlay, isVisible: !isVisible }),
    yieldToPage: useCallback(() => setChosen(undefined), []),
  };
}
