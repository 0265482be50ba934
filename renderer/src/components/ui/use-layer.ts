import { type RefObject, useLayoutEffect } from 'react';
import { keepTabInside, tabStops } from '@/lib/input/tab-stops';
import { useViewActive } from '@/lib/query/view-activity';
import { useFocusReturn } from './use-focus-return';
import { useLayerEscape } from './use-layer-escape';

/** Where typing can begin at once, such as the search above a list. */
const entryOf = (layer: HTMLElement): HTMLElement => {
  const stops = tabStops(layer);
  return stops.find((stop) => stop.matches('input[type=text], textarea')) ?? stops[0] ?? layer;
};

/**
 * For what lies over the page. While the caller is mounted, the layer has the focus and the keys:
 * Tab goes round in it, Escape closes it and nothing beneath. Then the page has both back.
 */
export function useLayer(layerRef: RefObject<HTMLElement | null>, onClose: () => void): void {
  // That of another tab waits there, hidden.
  const isShown = useViewActive();
  useFocusReturn(layerRef);
  useLayerEscape(true, onClose);
  useLayoutEffect(() => {
    const layer = layerRef.current;
    if (!layer || !isShown) return;
    // What opened from within the layer, such as a confirmation, holds the key itself.
    const onKeyDown = (event: KeyboardEvent) => {
      const active = document.activeElement;
      const isHere = active === document.body || layer.contains(active);
      if (event.key === 'Tab' && isHere) keepTabInside(layer, event);
    };
    document.addEventListener('keydown', onKeyDown, true);
    if (!layer.contains(document.activeElement)) entryOf(layer).focus({ preventScroll: true });
    return () => document.removeEventListener('keydown', onKeyDown, true);
  }, [layerRef, isShown]);
}
