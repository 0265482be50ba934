import { type RefObject, useCallback, useLayoutEffect, useState } from 'react';
import {
  layerClosed,
  layerOpened,
  placeOfFocus,
  returnFocus,
  returnFocusAfterCommit,
} from '@/lib/input/focus-place';

/**
 * When the layer closes, the focus returns to where it was, unless it has moved elsewhere. Returns
 * a function that does so earlier, before something else opens from within the layer.
 */
export function useFocusReturn(layerRef: RefObject<HTMLElement | null>) {
  // While this renders for the first time, nothing inside has focused itself yet.
  const [opener] = useState(placeOfFocus);
  const giveBack = useCallback(() => returnFocus(opener), [opener]);

  useLayoutEffect(() => {
    const layer = layerRef.current;
    if (!layer) return;
    layerOpened(layer);
    return () => {
      layerClosed(layer, opener);
      const active = document.activeElement;
      if (active && active !== document.body && !layer.contains(active)) return;
      giveBack();
      returnFocusAfterCommit(opener);
    };
  }, [layerRef, opener, giveBack]);

  return giveBack;
}
