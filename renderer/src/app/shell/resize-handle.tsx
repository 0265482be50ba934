/*
 * Turns pointer drags and arrow keys on a thin line into a new panel size. It keeps no size
 * itself: the parent passes the current one in and gets the rounded, clamped result through
 * onResize, so nothing moves unless the parent stores it.
 */
import { clamp } from '@shared/core/numbers';
import { type KeyboardEvent, type PointerEvent, useRef } from 'react';
import { cn } from '@/lib/cn';

const KEY_STEP = 16;

/** `grow` is the direction on the axis in which a drag makes the panel larger. */
const EDGES = {
  right: { axis: 'clientX', grow: 1, look: 'inset-y-0 -right-0.5 w-1 cursor-col-resize' },
  left: { axis: 'clientX', grow: -1, look: 'inset-y-0 -left-0.5 w-1 cursor-col-resize' },
  top: { axis: 'clientY', grow: -1, look: 'inset-x-0 -top-0.5 h-1 cursor-row-resize' },
} as const;

/**
 * Signs along the screen axis; EDGES turns them into larger or smaller. A key not listed yields
 * undefined and is ignored.
 */
const KEY_DIRECTIONS: Readonly<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowUp: -1,
  ArrowRight: 1,
  ArrowDown: 1,
};

interface ResizeHandleProps {
  /** The edge of the positioned parent that it is on. */
  edge: keyof typeof EDGES;
  label: string;
  size: number;
  min: number;
  max: number;
  onResize: (size: number) => void;
}

/** The draggable edge of a panel, in pixels. The arrow keys move it too. */
export function ResizeHandle({ edge, label, size, min, max, onResize }: ResizeHandleProps) {
  const { axis, grow, look } = EDGES[edge];
  // Pointer position and size at the start of the drag. Each move is measured from here, so
  // rounding and clamping do not add up.
  const start = useRef({ at: 0, size });
  const resize = (to: number) => onResize(Math.round(clamp(to, min, max)));

  const onPointerDown = (event: PointerEvent) => {
    // Capture keeps the moves coming when the pointer leaves the narrow line, and also marks that
    // a drag is under way.
    event.currentTarget.setPointerCapture(event.pointerId);
    start.current = { at: event[axis], size };
  };
  const onPointerMove = (event: PointerEvent) => {
    if (!event.currentTarget.hasPointerCapture(event.pointerId)) return;
    // On a left edge, a drag from 1000 to 960 with size 300 gives 300 + -1 * -40 = 340.
    resize(start.current.size + grow * (event[axis] - start.current.at));
  };
  const onKeyDown = ({ key, altKey }: KeyboardEvent) => {
    const direction = KEY_DIRECTIONS[key];
    if (direction && !altKey) resize(size + grow * direction * KEY_STEP);
  };

  return (
    <hr
      tabIndex={0}
      aria-label={label}
      aria-orientation={axis === 'clientX' ? 'vertical' : 'horizontal'}
      aria-valuenow={size}
      aria-valuemin={min}
      aria-valuemax={max}
      onPointerDown={onPointerDown}
      onPointerMove={onPointerMove}
      onKeyDown={onKeyDown}
      className={cn(
        'absolute z-sticky h-auto touch-none border-0 outline-none hover:bg-edge focus-visible:bg-accent-ink',
        look,
      )}
    />
  );
}
