/**
 * Finds the element that a tour step points at and computes the frame around it. useSpotlight asks
 * first whether a dialog is visible, then for the visible anchor, and passes on its rectangle.
 * Positions are relative to the window, as getBoundingClientRect gives them, which suits a frame
 * with fixed position.
 */
export interface Spotlight {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

const MARGIN = 3;

const isVisible = (element: Element): boolean =>
  element.checkVisibility({ visibilityProperty: true });

export const isDialogInFront = (): boolean =>
  [...document.querySelectorAll('[role="dialog"], [role="alertdialog"]')].some(isVisible);

/** Hidden tabs stay mounted, so one anchor name can exist several times. */
export const visibleAnchor = (name: string, clientId?: string): Element | undefined =>
  [...document.querySelectorAll(`[data-coach-tour="${name}"]`)].find(
    (element) =>
      isVisible(element) &&
      (clientId === undefined ||
        element.closest('[data-coach-tour-client]')?.getAttribute('data-coach-tour-client') ===
          clientId),
  );

export function spotlightAround(
  {
    left,
    top,
    bottom,
    width,
    height,
  }: Pick<DOMRect, 'left' | 'top' | 'bottom' | 'width' | 'height'>,
  { innerWidth, innerHeight }: Pick<Window, 'innerWidth' | 'innerHeight'>,
): Spotlight | null {
  // The width is cut at the right edge: at left 750 in a window 800 wide, 50 + 6 becomes 50.
  if (bottom <= 0 || top >= innerHeight) return null;
  return {
    x: Math.max(0, left - MARGIN),
    y: Math.max(0, top - MARGIN),
    width: Math.min(width + 2 * MARGIN, innerWidth - left),
    height: height + 2 * MARGIN,
  };
}
