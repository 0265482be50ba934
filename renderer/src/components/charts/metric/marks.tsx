/*
 * Shared marks for the metric charts: dots, value labels and a filled band. They take points that
 * carry a slot index and a value, and leave it to the plot to turn those into coordinates, so a
 * mark lands in the same column whichever chart draws it.
 */
import type { SlotPoint } from '@/lib/point-runs';
import { pointList } from '../drawing/coordinates';
import { INK } from '../drawing/ink';
import { HALO, Label } from '../drawing/label';
import { type PlotGeometry, verticesOf } from '../frame/plot-geometry';

export const valuesOf = (...lists: (readonly SlotPoint[])[]): number[] =>
  lists.flat().map(({ value }) => value);

interface DotProps {
  plot: PlotGeometry;
  point: SlotPoint;
  isLit: boolean;
  mark: string;
}

export function Dot({ plot, point, isLit, mark }: DotProps) {
  return (
    <circle
      data-mark={mark}
      cx={plot.centreX(point.i)}
      cy={plot.y(point.value)}
      r={isLit ? 3.5 : 2.4}
      fill={isLit ? INK.accent : INK.foreground}
    />
  );
}

interface ValueLabelsProps {
  plot: PlotGeometry;
  points: readonly SlotPoint[];
  format: (value: number) => string;
  /** From the value to the baseline; negative is upwards. */
  offset?: number;
}

/**
 * SVG's y grows downwards, so the default of -7 puts the baseline above the value.
 */
export function ValueLabels({ plot, points, format, offset = -7 }: ValueLabelsProps) {
  return points.map(({ i, value }) => (
    <Label
      key={i}
      data-mark="value-label"
      x={plot.centreX(i)}
      y={plot.y(value) + offset}
      pointerEvents="none"
      {...HALO}
    >
      {format(value)}
    </Label>
  ));
}

export interface Bounds {
  readonly lower: number;
  readonly upper: number;
}

interface RibbonProps {
  plot: PlotGeometry;
  points: readonly SlotPoint<Bounds>[];
  mark: string;
}

/** The area between two bounds. */
export function Ribbon({ plot, points, mark }: RibbonProps) {
  const edge = (bound: keyof Bounds) =>
    verticesOf(
      plot,
      points.map(({ i, value }) => ({ i, value: value[bound] })),
    );
  // Along the upper edge and back along the lower one: without the reversal the polygon would
  // cross itself. Two points give four vertices.
  const outline = [...edge('upper'), ...edge('lower').reverse()];
  return <polygon data-mark={mark} points={pointList(outline)} fill={INK.band} />;
}
