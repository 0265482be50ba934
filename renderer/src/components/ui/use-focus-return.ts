import { type RefObject, useCallback, useLayoutEffect, useState } from 'react';

/** Layers that closed, each with what had the focus before it. */
const gone = new WeakMap<Element, Element | null>();

/**
 * An element of a layer that closed too can't take the focus; the one focused before that layer
 * can.
 */
function stillThere(opener: Element | null): Element | null {
  for (let at = opener; at; at = at.parentElement) {
    const before = gone.get(at);
    if (before !== undefined) return stillThere(before);
  }
  return opener;
}

/**
 * When the layer closes, the focus returns to where it was, unless it has moved elsewhere. Returns
 * a function that does so earlier, before something else opens from within the layer.
 */
export function useFocusReturn(layerRef: RefObject<HTMLElement | null>) {
  // While this renders for the first time, nothing inside has focused itself yet.
  const [opener] = useState(() => document.activeElement);
  const giveBack = useCallback(() => {
    const target = stillThere(opener);
    if (target instanceof HTMLElement) target.focus();
  }, [opener]);

  useLayoutEffect(() => {
    const layer = layerRef.current;
    if (!layer) return;
    gone.delete(layer);
    return () => {
      gone.set(layer, opener);
      const active = document.activeElement;
      if (!active || active === document.body || layer.contains(active)) giveBack();
    };
  }, [layerRef, opener, giveBack]);

  return giveBack;
}
