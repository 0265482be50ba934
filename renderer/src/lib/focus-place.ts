import { tabStops } from './tab-stops';

/** What had the focus, then everything around it, each with its position among its siblings. */
export type FocusPlace = readonly { readonly element: Element; readonly index: number }[];

/** Layers that closed, each with the place of the focus before it. */
const closedLayers = new WeakMap<Element, FocusPlace>();

export const layerClosed = (layer: Element, before: FocusPlace) => closedLayers.set(layer, before);
export const layerOpened = (layer: Element) => closedLayers.delete(layer);

export const placeOfFocus = (): FocusPlace => placeOf(document.activeElement);

export function placeOf(focused: Element | null): FocusPlace {
  const place: { element: Element; index: number }[] = [];
  let element = focused;
  while (element?.parentElement && element !== document.body) {
    const siblings = [...element.parentElement.children];
    place.push({ element, index: siblings.indexOf(element) });
    element = element.parentElement;
  }
  return place;
}

/** An element of a layer that closed too can't take the focus; the place before that layer can. */
function stillThere(place: FocusPlace): FocusPlace {
  for (const { element } of place) {
    const before = closedLayers.get(element);
    if (before) return stillThere(before);
  }
  return place;
}

/** Where Tab stops in what has taken the place of an element that is gone, or else beside it. */
function stopsInstead(place: FocusPlace): readonly HTMLElement[] {
  if (place[0]?.element.isConnected) return [];
  for (const [level, { index }] of place.entries()) {
    const around = place[level + 1]?.element;
    const stops = around?.isConnected ? tabStops(around) : [];
    const heir = around?.children[Math.min(index, around.children.length - 1)];
    const inHeir = stops.filter((stop) => heir?.contains(stop));
    if (stops.length > 0) return inHeir.length > 0 ? inHeir : stops;
  }
  return [];
}

const nameOf = (element: Element | undefined) =>
  element && (element.getAttribute('aria-label') ?? element.textContent);

/**
 * Moves the focus back there. If the element is gone, its copy that was rendered since takes it,
 * then what is around it, such as the row of a button that shows only under the pointer, and at
 * last a neighbour.
 */
export function returnFocus(to: FocusPlace): void {
  const place = stillThere(to);
  const instead = stopsInstead(place);
  const name = nameOf(place[0]?.element);
  const copy = instead.find((stop) => nameOf(stop) === name);
  for (const element of [copy, ...place.map((each) => each.element), ...instead]) {
    if (element instanceof HTMLElement) element.focus();
    if (element && element === document.activeElement) return;
  }
}

/** For what closes together with its opener, or brings a disabled or new one back in one commit. */
export const returnFocusAfterCommit = (to: FocusPlace): void =>
  queueMicrotask(() => {
    if (document.activeElement === document.body) returnFocus(to);
  });
