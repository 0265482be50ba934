import { type RefObject, useEffect, useRef } from 'react';

/**
 * Hears a press that lies in none of the given elements. A layer at the end of the page is no
 * part of its trigger, so both must be named.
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
      if (target instanceof Node && !elements.some(({ current }) => current?.contains(target)))
        tell();
    };
    document.addEventListener('mousedown', listen, true);
    return () => document.removeEventListener('mousedown', listen, true);
  }, [active]);
}
