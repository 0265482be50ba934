import { type RefObject, useCallback, useLayoutEffect, useState } from 'react';

/**
 * When the layer goes, what had the focus before gets it back, unless it moved on elsewhere.
 * Answers how to do so sooner, before something else opens from within the layer.
 */
export function useFocusReturn(layerRef: RefObject<HTMLElement | null>) {
  // While this renders for the first time, nothing inside has focused itself yet.
  const [opener] = useState(() => document.activeElement);
  const giveBack = useCallback(() => {
    if (opener instanceof HTMLElement) opener.focus();
  }, [opener]);

  useLayoutEffect(() => {
    const layer = layerRef.current;
    return () => {
      const active = document.activeElement;
      if (!active || active === document.body || layer?.contains(active)) giveBack();
    };
  }, [layerRef, giveBack]);

  return giveBack;
}
