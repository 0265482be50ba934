import { type CSSProperties, type PointerEvent, type ReactNode, useRef, useState } from 'react';
import { Tooltip } from '@/components/ui/tooltip';
import { cn } from '@/lib/cn';

interface Places {
  /** The accessible name of the drawing. */
  label: string;
  last: number;
  textAt: (index: number) => string;
}

interface HoverLayerProps {
  /** The index of what is at a position of the drawing. */
  indexAt: (x: number, y: number) => number | null;
  /** Lets keys lead from place to place, each of which a screen reader reads out. */
  places: Places;
  children: (index: number) => ReactNode;
}

/**
 * Overlays a drawing and keeps the hover state to itself. A move of the pointer therefore neither
 * renders nor repaints the marks beneath, however many they are.
 */
export function HoverLayer({ indexAt, places, children }: HoverLayerProps) {
  const [index, setIndex] = useState<number | null>(null);
  const follow = ({ clientX, clientY, currentTarget }: PointerEvent) => {
    const { left, top } = currentTarget.getBoundingClientRect();
    setIndex(indexAt(clientX - left, clientY - top));
  };
  const end = () => setIndex(null);
  return (
    <div
      data-mark="hover-layer"
      className="absolute inset-0 rounded-inner will-change-transform *:pointer-events-none has-focus-visible:outline-2"
      onPointerMove={follow}
      onPointerLeave={end}
      onPointerCancel={end}
    >
      <PlaceKeys {...places} index={index} onChange={setIndex} />
      {index !== null && children(index)}
    </div>
  );
}

interface PlaceKeysProps extends Places {
  index: number | null;
  onChange: (index: number | null) => void;
}

/** Begins at the last place, since the newest value matters most. */
function PlaceKeys({ label, last, textAt, index, onChange }: PlaceKeysProps) {
  const current = Math.min(index ?? last, last);
  return (
    <input
      type="range"
      aria-label={label}
      aria-valuetext={textAt(current)}
      max={last}
      value={current}
      onFocus={() => onChange(current)}
      onBlur={() => onChange(null)}
      onChange={({ target }) => onChange(target.valueAsNumber)}
      className="absolute inset-0 size-full opacity-0"
    />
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
