import { type RefObject, useCallback, useLayoutEffect, useState } from 'react';

/** What had the focus, then everything around it, from the inside out. */
type Place = readonly Element[];

/** Layers that closed, each with the place of the focus before it. */
const gone = new WeakMap<Element, Place>();

function placeOfFocus(): Place {
  const place: Element[] = [];
  for (let at = document.activeElement; at; at = at.parentElement) place.push(at);
  return place;
}

/** An element of a layer that closed too can't take the focus; the place before that layer can. */
function stillThere(place: Place): Place {
  for (const element of place) {
    const before = gone.get(element);
    if (before) return stillThere(before);
  }
  return place;
}

/**
 * When the layer closes, the focus returns to where it was, unless it has moved elsewhere. If the
 * element is gone, such as a row's button that shows only under the pointer, the row takes it.
 * Returns a function that does so earlier, before something else opens from within the layer.
 */
export function useFocusReturn(layerRef: RefObject<HTMLElement | null>) {
  // While this renders for the first time, nothing inside has focused itself yet.
  const [opener] = useState(() => ({ place: placeOfFocus() }));
  const giveBack = useCallback(() => {
    for (const element of stillThere(opener.place)) {
      if (element instanceof HTMLElement) element.focus();
      if (element === document.activeElement) return;
    }
  }, [opener]);

  useLayoutEffect(() => {
    const layer = layerRef.current;
    if (!layer) return;
    gone.delete(layer);
    // A button that was busy until this opened has its focus back only now.
    if (opener.place[0] === document.body && !layer.contains(document.activeElement))
      opener.place = placeOfFocus();
    return () => {
      gone.set(layer, opener.place);
      const active = document.activeElement;
      if (!active || active === document.body || layer.contains(active)) giveBack();
    };
  }, [layerRef, opener, giveBack]);

  return giveBack;
}
