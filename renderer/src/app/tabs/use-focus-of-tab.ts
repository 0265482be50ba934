import { type RefObject, useLayoutEffect, useRef } from 'react';
import { type FocusPlace, placeOf, returnFocus } from '@/lib/focus-place';

/** On the page of a closed or hidden tab, on its entry in the bar, or nowhere. */
const isFree = (focused: Element | null): boolean =>
  !focused || focused === document.body || focused.closest('[hidden], [role="tab"]') !== null;

/** A tab that is shown again gives the focus back to what had it there. */
export function useFocusOfTab(panel: RefObject<HTMLElement | null>, active: boolean): void {
  const place = useRef<FocusPlace>([]);
  useLayoutEffect(() => {
    if (!active) return;
    // Without scrolling: the page is shown as it was left.
    if (isFree(document.activeElement)) returnFocus(place.current, { preventScroll: true });
    return () => {
      const focused = document.activeElement;
      place.current = panel.current?.contains(focused) ? placeOf(focused) : [];
    };
  }, [panel, active]);
}
