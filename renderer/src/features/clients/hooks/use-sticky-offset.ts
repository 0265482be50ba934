import { useCallback } from 'react';

/**
 * A ref for a sticky header: its parent gets the height as `--sticky-top`, without a render. Each
 * element below inherits it, so a parent that declares the usual height is spared a change.
 */
export const useStickyOffset = () =>
  useCallback((header: HTMLElement) => {
    const page = header.parentElement;
    if (!page) return;
    const sizes = new ResizeObserver(() => {
      const height = `${header.offsetHeight}px`;
      if (getComputedStyle(page).getPropertyValue('--sticky-top') !== height)
        page.style.setProperty('--sticky-top', height);
    });
    sizes.observe(header);
    return () => sizes.disconnect();
  }, []);
