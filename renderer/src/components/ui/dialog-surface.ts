/** Every open dialog's surface carries this attribute. */
export const DIALOG_SURFACE_SELECTOR = '[data-shared-dialog-surface]';

export const FOCUSABLE_SELECTOR = [
  'button:not([disabled])',
  'input:not([disabled])',
  'select:not([disabled])',
  'textarea:not([disabled])',
  '[href]',
  '[tabindex]:not([tabindex="-1"])',
].join(',');

/**
 * The dialog on top. All stand on one layer at the end of the body, so the last one in the
 * document covers the others; `except` leaves one out that is about to go.
 */
export function topDialogSurface(except?: Element | null): HTMLElement | null {
  const surfaces = document.querySelectorAll<HTMLElement>(DIALOG_SURFACE_SELECTOR);
  return [...surfaces].findLast((surface) => surface !== except) ?? null;
}

const isHidden = (element: HTMLElement) =>
  element.closest('[inert], [hidden]') !== null ||
  (element instanceof HTMLInputElement && element.type === 'hidden');

/** What can take the focus inside an element, in the order of the document. */
export function focusableIn(root: HTMLElement): HTMLElement[] {
  const found = root.querySelectorAll<HTMLElement>(FOCUSABLE_SELECTOR);
  return [...found].filter((element) => !isHidden(element));
}
