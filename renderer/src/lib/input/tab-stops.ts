const FOCUSABLE_SELECTOR = [
  'button:not(:disabled)',
  'input:not(:disabled)',
  'select:not(:disabled)',
  'textarea:not(:disabled)',
  '[href]',
  '[tabindex]:not([tabindex="-1"])',
].join(',');

const isShown = (element: HTMLElement) =>
  element.closest('[inert], [hidden]') === null &&
  // A test page without layout doesn't implement this check.
  element.checkVisibility?.({ visibilityProperty: true }) !== false;

const isRadio = (element: Element): element is HTMLInputElement =>
  element instanceof HTMLInputElement && element.type === 'radio';

/** Where the Tab key stops inside an element, in the order of the document. */
export function tabStops(root: Element): HTMLElement[] {
  const found = [...root.querySelectorAll<HTMLElement>(FOCUSABLE_SELECTOR)];
  const chosen = new Set(
    found
      .filter(isRadio)
      .filter((radio) => radio.checked)
      .map((radio) => radio.name),
  );
  return found.filter(
    (element) =>
      element.tabIndex >= 0 &&
      isShown(element) &&
      // Of several radio buttons only the chosen one is a stop.
      !(isRadio(element) && !element.checked && chosen.has(element.name)),
  );
}

/** For the Tab key: at the last stop it goes on at the first, and from outside it comes in. */
export function keepTabInside(place: HTMLElement, event: KeyboardEvent): void {
  const active = document.activeElement;
  const stops = tabStops(place);
  const [from, to] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]];
  if (place.contains(active) && active !== from && active !== place) return;
  event.preventDefault();
  (to ?? place).focus();
}
