import { useCallback } from 'react';

/** A ref for a sticky header: its parent gets the height as `--sticky-top`, without a render. */
export const useStickyOffset = () =>
  useCallback((header: HTMLElement) => {
    const sizes = new ResizeObserver(() =>
      header.parentElement?.style.setProperty('--sticky-top', `${header.offsetHeight}px`),
    );
    sizes.observe(header);
    return () => sizes.disconnect();
  }, []);
