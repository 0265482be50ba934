import { clamp } from '@shared/core/numbers';
import type { PointerEvent, ReactNode } from 'react';

/** The bucket under an x of the drawing. Past an edge it is the first or last one. */
export function scrubIndexAt(x: number, left: number, slot: number, count: number): number | null {
  if (count <= 0 || slot <= 0) return null;
  return clamp(Math.floor((x - left) / slot), 0, count - 1);
}

export interface ChartScrubberProps {
  left: number;
  top: number;
  plotW: number;
  plotH: number;
  count: number;
  slot: number;
  onScrub: (index: number | null) => void;
  /** Marks above the overlay. They take their own clicks, while their moves bubble up to it. */
  children?: ReactNode;
}

/** A transparent overlay that turns the pointer's position into a bucket. */
export function ChartScrubber(props: ChartScrubberProps) {
  const { left, top, plotW, plotH, count, slot, onScrub, children } = props;
  if (count <= 0 || slot <= 0) return children;

  const follow = ({ clientX, currentTarget }: PointerEvent<SVGGElement>) => {
    const drawing = currentTarget.ownerSVGElement ?? currentTarget;
    onScrub(scrubIndexAt(clientX - drawing.getBoundingClientRect().left, left, slot, count));
  };
  const end = () => onScrub(null);

  return (
    <g onPointerDown={follow} onPointerMove={follow} onPointerLeave={end} onPointerCancel={end}>
      <rect
        data-mark="chart-scrubber"
        x={left}
        y={top}
        width={plotW}
        height={plotH}
        fill="transparent"
      />
      {children}
    </g>
  );
}
