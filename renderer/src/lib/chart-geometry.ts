export interface ChartPadding {
  readonly left: number;
  readonly right: number;
  readonly top: number;
  readonly bottom: number;
}

export interface ChartLayoutInput {
  /** Measured, in CSS pixels. */
  readonly containerWidth: number;
  /** Of the plot, without the padding. */
  readonly height: number;
  readonly padding: ChartPadding;
  readonly pointCount: number;
}

export interface ChartLayout {
  /** Both the drawing's width and that of its view box, so that a unit is a pixel. */
  readonly svgW: number;
  readonly svgH: number;
  readonly chartW: number;
  /** Pixels between neighbouring points; 0 for a single one. */
  readonly step: number;
  toX(index: number): number;
}

/** Spreads points evenly from the left edge of the plot to the right one. */
export function chartLayout(input: ChartLayoutInput): ChartLayout {
  const { left, right, top, bottom } = input.padding;
  const svgW = Math.max(Math.round(input.containerWidth), left + right + 1);
  const chartW = svgW - left - right;
  const step = input.pointCount > 1 ? chartW / (input.pointCount - 1) : 0;
  const svgH = input.height + top + bottom;
  return { svgW, svgH, chartW, step, toX: (index) => left + index * step };
}

/** Points from one label to the next: `base`, or more where the labels would collide. */
export function axisLabelEvery(base: number, step: number, minLabelPx: number): number {
  const safeBase = Math.max(1, Math.floor(base));
  return step > 0 ? Math.max(safeBase, Math.ceil(minLabelPx / step)) : safeBase;
}
