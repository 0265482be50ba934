import { type RefObject, useLayoutEffect, useRef } from 'react';
import { type FocusPlace, placeOf, returnFocus } from '@/lib/focus-place';

/** On the page of a closed or hidden tab, on its entry in the bar, or nowhere. */
const isFree = (focused: Element | null): boolean =>
  !focused || focused === document.body || focused.closest('[hidden], [role="tab"]') !== null;

/** A tab that is shown again gives the focus back to what had it there. */
export function useFocusOfTab(panel: RefObject<HTMLElement | null>, active: boolean): void {
  const place = useRef<FocusPlace>([]);
  useLayoutEffect(() => {
    const page = panel.current;
    if (!active || !page) return;
    // Without scrolling: the page is shown as it was left.
    if (isFree(document.activeElement)) returnFocus(place.current, { preventScroll: true });
    // A press on another tab, or in the sidebar, takes the focus before the page is hidden.
    let last = place.current[0]?.element ?? null;
    const onLeave = ({ target, relatedTarget }: FocusEvent) => {
      last = relatedTarget && target instanceof Element ? target : null;
    };
    page.addEventListener('focusout', onLeave);
    return () => {
      page.removeEventListener('focusout', onLeave);
      const focused = document.activeElement;
      place.current = placeOf(page.contains(focused) ? focused : last);
    };
  }, [panel, active]);
}
