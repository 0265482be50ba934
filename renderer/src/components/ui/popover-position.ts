/** The room that stays free between what floats and the edges of the window. */
const VIEWPORT_MARGIN = 8;

/** Between the anchor and what floats beside it. */
const GAP = 4;

interface Size {
  readonly width: number;
  readonly height: number;
}

interface Box extends Size {
  readonly top: number;
  readonly left: number;
}

/** Pixels of the viewport; exactly one of `top` and `bottom` is set. */
export interface PopoverPosition {
  readonly top?: number;
  readonly bottom?: number;
  readonly left: number;
  readonly width?: number;
  readonly minWidth?: number;
  readonly minHeight?: number;
  readonly maxHeight: number;
}

/** Whether a layer takes the width of its anchor; `at-least` lets its content widen it. */
export type AnchorWidth = boolean | 'at-least';

interface Placement {
  readonly anchor: Box;
  readonly layer: Size;
  readonly viewport: Size;
  readonly matchAnchorWidth?: AnchorWidth | undefined;
  readonly maxHeight?: number | undefined;
  /** Above its anchor it doesn't shrink, so that a field at its top stays in place. */
  readonly keepHeight?: boolean | undefined;
  /** Where the layer is already: it stays there while that side holds it, or below half of it. */
  readonly current?: PopoverPosition | undefined;
}

/**
 * Below the anchor; above it when the room below cannot hold the layer and the room above is
 * larger. What neither side holds scrolls in the larger one.
 */
export function placePopover({
  anchor,
  layer,
  viewport,
  matchAnchorWidth = false,
  maxHeight = Number.POSITIVE_INFINITY,
  keepHeight = false,
  current,
}: Placement): PopoverPosition {
  const anchorBottom = anchor.top + anchor.height;
  const usable = viewport.height - 2 * VIEWPORT_MARGIN;
  const within = (room: number) => Math.max(0, Math.min(room, usable));
  const roomAbove = within(anchor.top - GAP - VIEWPORT_MARGIN);
  const roomBelow = within(viewport.height - anchorBottom - GAP - VIEWPORT_MARGIN);
  const wanted = Math.min(layer.height, maxHeight);
  const needed = current?.top === undefined ? wanted : wanted / 2;
  const above =
    (current?.bottom !== undefined && wanted <= roomAbove) ||
    (needed > roomBelow && roomAbove > roomBelow);

  const width = matchAnchorWidth === true ? anchor.width : layer.width;
  const least = matchAnchorWidth === 'at-least' ? anchor.width : 0;
  const rightmost = viewport.width - Math.max(width, least) - VIEWPORT_MARGIN;
  const horizontal = {
    left: Math.max(VIEWPORT_MARGIN, Math.min(anchor.left, rightmost)),
    ...(matchAnchorWidth === true && { width }),
    ...(least > 0 && { minWidth: least }),
  };
  // An anchor scrolled out of sight leaves its layer at the edge.
  if (!above) {
    return {
      ...horizontal,
      top: Math.max(VIEWPORT_MARGIN, anchorBottom + GAP),
      maxHeight: Math.min(maxHeight, roomBelow),
    };
  }
  const highest = Math.min(maxHeight, roomAbove);
  return {
    ...horizontal,
    bottom: Math.max(VIEWPORT_MARGIN, viewport.height - anchor.top + GAP),
    maxHeight: highest,
    ...(keepHeight && { minHeight: Math.min(wanted, highest) }),
  };
}
