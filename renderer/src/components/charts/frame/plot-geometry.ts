import { clamp } from '@shared/core/numbers';
import type { SlotPoint } from '@/lib/point-runs';
import { pointList, type Vertex } from '../drawing/coordinates';

/** Where things are in the frame, in pixels. Every bucket has a slot of equal width. */
export interface PlotGeometry {
  readonly left: number;
  readonly top: number;
  readonly plotW: number;
  readonly plotH: number;
  readonly slot: number;
  /** The left edge of a slot. */
  bandX(index: number): number;
  centreX(index: number): number;
  y(value: number): number;
}

/** The middle of each point's slot. A single one is drawn across it, or it would have no length. */
export function verticesOf(plot: PlotGeometry, points: readonly SlotPoint[]): Vertex[] {
  const xsOf = (i: number) =>
    points.length > 1 ? [plot.centreX(i)] : [plot.bandX(i), plot.bandX(i + 1)];
  return points.flatMap(({ i, value }) => xsOf(i).map((x): Vertex => [x, plot.y(value)]));
}

/** The `points` of a line through them. */
export const lineThrough = (plot: PlotGeometry, points: readonly SlotPoint[]): string =>
  pointList(verticesOf(plot, points));

/** The ends of a line across the whole plot. */
export const levelAt = ({ left, plotW, y }: PlotGeometry, value: number) => ({
  x1: left,
  x2: left + plotW,
  y1: y(value),
  y2: y(value),
});

/** `x` and `width` of a bar in the middle of its slot. */
export function barColumn(plot: PlotGeometry, index: number, { gap = 3, widest = 26 } = {}) {
  const width = clamp(plot.slot - gap, 2, widest);
  return { x: plot.centreX(index) - width / 2, width };
}
