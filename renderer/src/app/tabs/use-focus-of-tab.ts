import { type RefObject, useLayoutEffect, useRef } from 'react';
import { afterPaint } from '@/lib/after-paint';
import { type FocusPlace, isFocusFree, placeOf, returnFocus } from '@/lib/input/focus-place';

let isNamed = false;

/** Whoever has named a page goes there, and not back to where they were: until the next paint. */
export function leadToNamedPage(): void {
  isNamed = true;
  afterPaint(() => {
    isNamed = false;
  });
}

/** A tab's entry in the bar gives the focus to its page. */
const isForPage = (): boolean =>
  isNamed || isFocusFree() || Boolean(document.activeElement?.matches('[role="tab"]'));

/** The page of a tab that is shown has the focus: what had it there before, or else the whole. */
export function useFocusOfTab(panel: RefObject<HTMLElement | null>, active: boolean): void {
  const place = useRef<FocusPlace>([]);
  useLayoutEffect(() => {
    const page = panel.current;
    if (!active || !page) return;
    // Without scrolling: the page is shown as it was left.
    const options = { preventScroll: true };
    if (isForPage()) returnFocus(place.current, options);
    // After the other effects: it has the page laid out, and they would have that done again.
    queueMicrotask(() => {
      if (isForPage() && !page.contains(document.activeElement))
        page.querySelector<HTMLElement>('[role="tabpanel"]')?.focus(options);
    });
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
