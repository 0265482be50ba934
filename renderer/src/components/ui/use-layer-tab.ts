import { useEffect } from 'react';
import { keepTabInside, tabStops } from '@/lib/tab-stops';

/**
 * A layer with controls is at the end of the page, far from its anchor: Tab goes from there into the
 * layer and then round in it, until the layer closes.
 */
export function useLayerTab(
  enabled: boolean,
  layerRef: { readonly current: HTMLElement | null },
  anchorOf: () => Element | null | undefined,
) {
  useEffect(() => {
    if (!enabled) return;
    const onKeyDown = (event: KeyboardEvent) => {
      const layer = layerRef.current;
      const active = document.activeElement;
      if (event.key !== 'Tab' || !layer || tabStops(layer).length === 0) return;
      const enters = active === anchorOf() && !event.shiftKey;
      if (enters || layer.contains(active)) keepTabInside(layer, event);
    };
    document.addEventListener('keydown', onKeyDown, true);
    return () => document.removeEventListener('keydown', onKeyDown, true);
  });
}
