import { type RefCallback, useCallback, useState } from 'react';

const CLIPPING_OVERFLOW = /auto|scroll|hidden|clip|overlay/;

/** The box that cuts off or scrolls the element; null when only the window does. */
function nearestClippingAncestor(element: Element): Element | null {
  const { body, documentElement } = document;
  let ancestor = element.parentElement;
  while (ancestor && ancestor !== body && ancestor !== documentElement) {
    if (CLIPPING_OVERFLOW.test(getComputedStyle(ancestor).overflowY)) return ancestor;
    ancestor = ancestor.parentElement;
  }
  return null;
}

/**
 * How much room an element has been given, wherever it is mounted:
 * `const [holder, height] = useAvailableHeight()`, then `<div ref={holder}>`. Known before the
 * first paint; 0 means that nothing bounds it.
 */
export function useAvailableHeight(): [holder: RefCallback<Element>, height: number] {
  const [height, setHeight] = useState(0);

  const holder = useCallback((element: Element | null) => {
    if (!element) return;
    const ancestor = nearestClippingAncestor(element);
    const measure = () =>
      setHeight(Math.max(0, Math.round(ancestor?.clientHeight ?? window.innerHeight)));
    measure();
    if (!ancestor) {
      window.addEventListener('resize', measure);
      return () => window.removeEventListener('resize', measure);
    }
    if (typeof ResizeObserver === 'undefined') return;
    const observer = new ResizeObserver(measure);
    observer.observe(ancestor);
    return () => observer.disconnect();
  }, []);

  return [holder, height];
}
