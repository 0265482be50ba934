import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { isBehind } from '@/lib/dialog-surface';

/** In the element, or in what opened from a layer: its lists and confirmations float above it. */
const isWithin = (element: Element, target: Node) =>
  element.contains(target) ||
  (element.parentElement === document.body && isBehind(element, target));

/**
 * Detects a press outside all of the given elements, and the focus moving there. A layer at the end
 * of the page is not part of its trigger, so both must be named.
 */
export function useOutsidePress(
  active: boolean,
  inside: readonly RefObject<Element | null>[],
  onPress: () => void,
) {
  const latest = useRef({ inside, onPress });
  useEffect(() => {
    latest.current = { inside, onPress };
  });
  // What opens as the layer closes takes the focus at once, and must not be seen as the outside.
  useLayoutEffect(() => {
    if (!active) return;
    const listen = ({ target }: Event) => {
      const { inside: elements, onPress: tell } = latest.current;
      if (!(target instanceof Node)) return;
      if (!elements.some(({ current }) => current && isWithin(current, target))) tell();
    };
    const events = ['mousedown', 'focusin'] as const;
    for (const name of events) document.addEventListener(name, listen, true);
    return () => {
      for (const name of events) document.removeEventListener(name, listen, true);
    };
  }, [active]);
}
