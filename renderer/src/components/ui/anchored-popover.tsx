import {
  type ComponentPropsWithoutRef,
  type CSSProperties,
  type ReactNode,
  type RefObject,
  useCallback,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { createPortal } from 'react-dom';
import { cn } from '@/lib/cn';
import { ignoreRestOfDoubleClick } from '@/lib/input/double-click';
import { useViewActive } from '@/lib/query/view-activity';
import { type AnchorWidth, type PopoverPosition, placePopover } from './popover-position';

type LayerAttributes = Pick<
  ComponentPropsWithoutRef<'div'>,
  'id' | 'role' | 'tabIndex' | 'aria-label' | 'aria-labelledby' | 'onClick' | 'onMouseDown'
>;

export interface AnchoredPopoverProps extends LayerAttributes {
  anchorRef?: { readonly current: Element | null };
  /** The anchor itself, for a layer that moves from one anchor to another while open. */
  anchorEl?: Element | null | undefined;
  /** Receives the layer, so that the caller can tell a press in it from one outside. */
  contentRef?: RefObject<HTMLDivElement | null>;
  matchAnchorWidth?: AnchorWidth;
  /** Pixels. */
  maxHeight?: number;
  /** For a layer with a search field: above its anchor it doesn't shrink with what is found. */
  keepHeight?: boolean;
  className?: string;
  style?: CSSProperties;
  children: ReactNode;
}

/**
 * A layer at the end of the page beside its anchor, so that no scrolling container cuts it off.
 * It only places itself; the caller opens it, closes it and moves the focus.
 */
export function AnchoredPopover({
  anchorRef,
  anchorEl,
  contentRef,
  matchAnchorWidth,
  maxHeight,
  keepHeight,
  className,
  style,
  children,
  ...attributes
}: AnchoredPopoverProps) {
  const isShown = useViewActive();
  const ownRef = useRef<HTMLDivElement>(null);
  const layerRef = contentRef ?? ownRef;
  const [position, setPosition] = useState<PopoverPosition>();
  const isOpenedByPress = attributes.role === 'dialog' || attributes.role === 'menu';
  useLayoutEffect(() => {
    if (isOpenedByPress) ignoreRestOfDoubleClick();
  }, [isOpenedByPress]);

  const measure = useCallback(
    (stay: boolean) => {
      const anchor = anchorEl ?? anchorRef?.current;
      const layer = layerRef.current;
      // A detached anchor measures as nothing and would pull the layer into the corner.
      if (!layer || !anchor?.isConnected) return;
      const { offsetWidth, offsetHeight, clientHeight, scrollHeight } = layer;
      // What the user has just pressed in it must not jump away; a list that fills itself may.
      const isInUse = layer.contains(document.activeElement);
      setPosition((current) => {
        const next = placePopover({
          anchor: anchor.getBoundingClientRect(),
          layer: { width: offsetWidth, height: scrollHeight + offsetHeight - clientHeight },
          viewport: { width: window.innerWidth, height: window.innerHeight },
          matchAnchorWidth,
          maxHeight,
          keepHeight,
          current: stay && (isInUse || current?.bottom !== undefined) ? current : undefined,
        });
        return current && samePosition(current, next) ? current : next;
      });
    },
    [layerRef, anchorEl, anchorRef, matchAnchorWidth, maxHeight, keepHeight],
  );

  useLayoutEffect(() => {
    measure(false);
    const adjust = () => measure(true);
    const anchorPlace = () => {
      const box = (anchorEl ?? anchorRef?.current)?.getBoundingClientRect();
      return box && `${box.left} ${box.top}`;
    };
    let lastPlace = anchorPlace();
    // What scrolls within the layer moves no anchor, and must not move the layer either.
    const onScroll = () => {
      const place = anchorPlace();
      if (place !== lastPlace) adjust();
      lastPlace = place;
    };
    const content = new ResizeObserver(adjust);
    if (layerRef.current) content.observe(layerRef.current);
    window.addEventListener('scroll', onScroll, { capture: true, passive: true });
    window.addEventListener('resize', adjust);
    return () => {
      content.disconnect();
      window.removeEventListener('scroll', onScroll, { capture: true });
      window.removeEventListener('resize', adjust);
    };
  }, [layerRef, anchorEl, anchorRef, measure]);

  return createPortal(
    <div
      {...attributes}
      ref={layerRef}
      hidden={!isShown}
      className={cn(
        'fixed z-popover w-max max-w-[calc(100vw-16px)] overflow-y-auto rounded-card bg-floating shadow-floating',
        className,
      )}
      style={{ ...(position ?? { top: 0, left: 0, maxHeight }), ...style }}
    >
      {children}
    </div>,
    document.body,
  );
}

const SIDES = ['top', 'bottom', 'left', 'width', 'minWidth', 'minHeight', 'maxHeight'] as const;

const samePosition = (a: PopoverPosition, b: PopoverPosition) =>
  SIDES.every((side) => a[side] === b[side]);
