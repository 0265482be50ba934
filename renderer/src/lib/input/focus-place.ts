import { isBehind, topDialogSurface } from '../dialog-surface';
import { tabStops } from './tab-stops';

/** What had the focus, then everything around it, each with its position among its siblings. */
export type FocusPlace = readonly { readonly element: Element; readonly index: number }[];

/** Layers that closed, each with the place of the focus before it. */
const closedLayers = new WeakMap<Element, FocusPlace>();

export const layerClosed = (layer: Element, before: FocusPlace) => closedLayers.set(layer, before);
export const layerOpened = (layer: Element) => closedLayers.delete(layer);

export const placeOfFocus = (): FocusPlace => placeOf(document.activeElement);

const positionOf = (element: Element) =>
  [...(element.parentElement?.children ?? [])].indexOf(element);

export function placeOf(focused: Element | null): FocusPlace {
  const place: { element: Element; index: number }[] = [];
  let element = focused;
  while (element?.parentElement && element !== document.body) {
    place.push({ element, index: positionOf(element) });
    element = element.parentElement;
  }
  return place;
}

/**
 * For an editor that has just taken the place of what opened it. Returns where that is later, when
 * rows have come or gone beside it.
 */
export function followPlace(place: FocusPlace): () => FocusPlace {
  const level = place.findLastIndex(({ element }) => !element.isConnected);
  const opener = place[level];
  const editor = opener && place[level + 1]?.element.children[opener.index];
  if (!editor) return () => place;
  return () =>
    editor.isConnected ? place.with(level, { ...opener, index: positionOf(editor) }) : place;
}

/**
 * An element of a layer that closed too can't take the focus; the place before that layer can. A
 * sidebar that begins to cover the page may hold that place itself.
 */
function stillThere(place: FocusPlace, passed: readonly FocusPlace[] = []): FocusPlace {
  for (const { element } of place) {
    const before = closedLayers.get(element);
    if (before && !passed.includes(before)) return stillThere(before, [...passed, before]);
  }
  return place;
}

const isAble = (element: Element) => element.isConnected && !element.matches(':disabled');

const nameOf = (element: Element | undefined) =>
  element && (element.getAttribute('aria-label') ?? element.textContent);

interface Replacement {
  readonly around: Element;
  /** The same control in what has taken the place, such as the next row, or in the row before. */
  readonly counterpart: HTMLElement | undefined;
  /** Where Tab stops there, or else beside it. */
  readonly stops: readonly HTMLElement[];
}

function replacementOf(place: FocusPlace): Replacement | undefined {
  const lost = place[0]?.element;
  // The page behind a closed tab stays as it was left, and would scroll to what takes the focus.
  if (!lost || isAble(lost) || lost.closest('[data-keeps-layout]')) return undefined;
  for (const [level, { index }] of place.entries()) {
    const around = place[level + 1]?.element;
    const stops = around?.isConnected ? tabStops(around) : [];
    if (!around || stops.length === 0) continue;
    const heir = around.children[Math.min(index, around.children.length - 1)];
    const stopsIn = (row: Element | undefined) => stops.filter((stop) => row?.contains(stop));
    const path = place.slice(0, level).reverse();
    const atSamePlace = (row: Element | undefined) =>
      path.reduce<Element | undefined>((inside, step) => inside?.children[step.index], row);

    const rows = [heir, around.children[index - 1]];
    // What was added stands before the button that adds another.
    const next = level === 0 ? around.children[index + 1] : undefined;
    const counterpart =
      [...rows, next].flatMap(stopsIn).find((stop) => nameOf(stop) === nameOf(lost)) ??
      rows.map(atSamePlace).flatMap((element) => stops.filter((stop) => stop === element))[0];
    const inHeir = stopsIn(heir);
    return { around, counterpart, stops: inHeir.length > 0 ? inHeir : stops };
  }
  return undefined;
}

/**
 * Moves the focus back there. If the element is gone, its counterpart takes it, so that a second
 * press doesn't do something else; then what was directly around it, or a neighbour. One that
 * can't take it, such as a button that shows only under the pointer, leaves it to its row.
 */
export function returnFocus(to: FocusPlace, options?: FocusOptions): void {
  const place = stillThere(to);
  const { counterpart, around, stops = [] } = replacementOf(place) ?? {};
  for (const element of [counterpart, around, ...stops, ...place.map(({ element }) => element)]) {
    if (element instanceof HTMLElement) element.focus(options);
    if (element && element === document.activeElement) return;
  }
}

/** Nothing has the focus, or nothing that its user would miss: a page as a whole, or a hidden one. */
export const isFocusFree = (): boolean =>
  !document.activeElement ||
  document.activeElement.matches('body, [role="tabpanel"], [hidden], [hidden] *');

/** What took the focus from somebody who goes on typing would take the rest of the sentence, too. */
let isTyping = false;

function passOn(place: FocusPlace): void {
  if (isTyping || !isFocusFree()) return;
  const dialog = topDialogSurface();
  const nearest = place.find(({ element }) => element.isConnected)?.element;
  // What opened a form is out of reach while the form's dialog goes on to show something else.
  if (dialog && nearest && isBehind(nearest, dialog)) (tabStops(dialog)[0] ?? dialog).focus();
  else returnFocus(place);
}

/** For what closes together with its opener, or brings a new one back in the same commit. */
export const returnFocusAfterCommit = (to: FocusPlace): void => queueMicrotask(() => passOn(to));

/**
 * Whatever goes away while it has the focus, such as the button of a deleted row, passes it on to
 * what takes its place. A form that was out of reach while it saved has it again. For the whole
 * window.
 */
export function passFocusOn(): () => void {
  let place: FocusPlace = [];
  let isHeld = false;
  const remember = (event: Event) => {
    // Whoever presses a key once more while it saves has not gone anywhere.
    if (event.type === 'keydown' && document.activeElement === document.body) return;
    place = placeOfFocus();
    isHeld = false;
    // Neither entering a field nor typing into it takes it away: that is a colleague's doing.
    const isField = event.target instanceof Element && event.target.matches(':read-write');
    isTyping = isField && !(event instanceof KeyboardEvent && /^(Enter|Escape)$/.test(event.key));
  };
  // What closes because the focus leaves it would otherwise stop it on its way.
  const lookAhead = ({ relatedTarget }: FocusEvent) => {
    if (relatedTarget instanceof Element) place = placeOf(relatedTarget);
  };
  const following = new AbortController();
  const options = { capture: true, signal: following.signal };
  window.addEventListener('focusout', lookAhead, options);
  for (const event of ['focusin', 'click', 'keydown'])
    window.addEventListener(event, remember, options);
  const observer = new MutationObserver(() => {
    // What was pressed may go while all around it is out of reach.
    const nearest = place.find(({ element }) => element.isConnected);
    const isLost = isHeld || nearest !== place[0];
    if (nearest?.element.closest('[inert], fieldset:disabled')) isHeld = true;
    else if (document.activeElement === document.body && isLost) {
      // After whatever else in the same commit knows better where the focus belongs.
      returnFocusAfterCommit(place);
      place = [];
      isHeld = false;
    }
  });
  observer.observe(document.body, {
    childList: true,
    subtree: true,
    attributeFilter: ['inert', 'disabled'],
  });
  return () => {
    following.abort();
    observer.disconnect();
  };
}
