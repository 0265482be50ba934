import { type RefObject, useEffect, useRef } from 'react';
import { isBehind } from './dialog-surface';

/** In the element, or in what opened from a layer: its lists and confirmations float above it. */
const isWithin = (element: Element, target: Node) =>
  element.contains(target) ||
  (element.parentElement === document.body && isBehind(element, target));

/**
 * Detects a press outside all of the given elements. A layer at the end of the page is not part of
 * its trigger, so both must be named.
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
  useEffect(() => {
    if (!active) return;
    const listen = ({ target }: MouseEvent) => {
      const { inside: elements, onPress: tell } = latest.current;
      if (!(target instanceof Node)) return;
      if (!elements.some(({ current }) => current && isWithin(current, target))) tell();
    };
    document.addEventListener('mousedown', listen, true);
    return () => document.removeEventListener('mousedown', listen, true);
  }, [active]);
}
