import { type CSSProperties, type PointerEvent, type ReactNode, useRef, useState } from 'react';
import { Tooltip } from '@/components/ui/tooltip';
import { cn } from '@/lib/cn';

interface HoverLayerProps {
  /** The index of what is at a position of the drawing. */
  indexAt: (x: number, y: number) => number | null;
  children: (index: number) => ReactNode;
}

/**
 * Overlays a drawing and keeps the hover state to itself. A move of the pointer therefore neither
 * renders nor repaints the marks beneath, however many they are.
 */
export function HoverLayer({ indexAt, children }: HoverLayerProps) {
  const [index, setIndex] = useState<number | null>(null);
  const follow = ({ clientX, clientY, currentTarget }: PointerEvent) => {
    const { left, top } = currentTarget.getBoundingClientRect();
    setIndex(indexAt(clientX - left, clientY - top));
  };
  const end = () => setIndex(null);
  return (
    <div
      data-mark="hover-layer"
      className="absolute inset-0 will-change-transform *:pointer-events-none"
      onPointerMove={follow}
      onPointerLeave={end}
      onPointerCancel={end}
    >
      {index !== null && children(index)}
    </div>
  );
}

interface HoverMarkProps {
  className: string;
  style: CSSProperties;
  /** The content of its tooltip. */
  children: ReactNode;
}

/** Give it a key for each place: a tooltip finds its position only when it appears. */
export function HoverMark({ className, style, children }: HoverMarkProps) {
  const ref = useRef<HTMLSpanElement>(null);
  return (
    <>
      <span ref={ref} className={cn('absolute', className)} style={style} />
      <Tooltip anchorRef={ref}>{children}</Tooltip>
    </>
  );
}

interface TooltipRowProps {
  color?: string;
  name?: string;
  value: string;
}

export function TooltipRow({ color, name, value }: TooltipRowProps) {
  return (
    <div className="flex items-center gap-2">
      {color && <span aria-hidden className="size-2 rounded-full" style={{ background: color }} />}
      {name && <span className="mr-auto text-foreground-muted">{name}</span>}
      <span className="figures font-medium">{value}</span>
    </div>
  );
}
