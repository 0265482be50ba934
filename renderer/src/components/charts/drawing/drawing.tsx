import type { SVGProps } from 'react';
import { cn } from '@/lib/cn';

/** For the element that a chart measures: its width must not depend on the drawing within. */
export const MEASURED_BOX = 'relative w-full min-w-0 contain-inline-size';

/** Below this a chart is of no use, and overflows its box instead. */
export const MIN_CHART_WIDTH = 120;

interface DrawingProps extends SVGProps<SVGSVGElement> {
  width: number;
  height: number;
  /** The accessible name. Without one the drawing is hidden from assistive technology. */
  label?: string;
}

/** A canvas on which one unit is one pixel, unless a class sizes it otherwise. */
export function Drawing({ width, height, label, className, ...attributes }: DrawingProps) {
  return (
    <svg
      role="img"
      aria-label={label}
      aria-hidden={label === undefined || undefined}
      width={width}
      height={height}
      viewBox={`0 0 ${width} ${height}`}
      className={cn('block overflow-visible', className)}
      {...attributes}
    />
  );
}
