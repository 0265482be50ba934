/** Every open dialog's surface carries this attribute. */
const DIALOG_SURFACE_SELECTOR = '[data-shared-dialog-surface]';

/**
 * The dialog on top. All are on one layer at the end of the body, so the last one in the document
 * covers the others; `except` leaves one out that is about to close.
 */
export function topDialogSurface(except?: Element | null): HTMLElement | null {
  const surfaces = document.querySelectorAll<HTMLElement>(DIALOG_SURFACE_SELECTOR);
  return [...surfaces].findLast((surface) => surface !== except) ?? null;
}

/** Whether an element comes later in the document, as everything does that floats above. */
export const isBehind = (element: Element, other: Node): boolean =>
  (element.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;
