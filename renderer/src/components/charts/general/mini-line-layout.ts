/*
 * Computes the geometry of the small line chart without rendering anything. layOutLines works in a
 * fixed order: the slots and the plot height come first, then the value axis, then the width of
 * the labels on the left, and last the horizontal spacing, which depends on that width. The result
 * holds ready positions together with the functions toX and y for placing further marks.
 */
import { isFiniteNumber } from '@shared/core/guards';
import { axisLabelEvery, chartLayout } from '@/lib/chart-geometry';
import { pointRuns } from '@/lib/point-runs';
import { gutterFor, X_LABELS_HEIGHT } from '../drawing/axes';
import { linearScale } from '../drawing/coordinates';
import type { DomainOptions } from '../drawing/domain';
import { widestText } from '../drawing/text-width';
import { valueAxis } from '../drawing/value-axis';

const PAD_TOP = 8;
const PAD_BOTTOM = 4;
const PAD_LEFT = 4;
const PAD_RIGHT = 4;
const X_LABEL_GAP = 28;

export interface LineChartPoint {
  readonly label: string;
  /** Null keeps its slot and breaks the line. */
  readonly value: number | null;
}

export interface LineChartSeries {
  readonly points: readonly LineChartPoint[];
  readonly color: string;
  readonly label?: string;
}

/**
 * Either end may be fixed on its own.
 */
export type FixedScale = Pick<DomainOptions, 'floor' | 'ceil'>;

interface MiniLineOptions {
  readonly width: number;
  readonly height: number;
  readonly showXLabels: boolean;
  readonly showYLabels: boolean;
  readonly referenceLine: number | undefined;
  readonly scale: FixedScale | undefined;
  readonly formatValue: (value: number) => string;
}

/**
 * Flattens the series into one list and drops gaps, so the caller can count or scale values
 * without null checks.
 */
export const scoredValues = (series: readonly LineChartSeries[]): number[] =>
  series.flatMap(({ points }) => points.map(({ value }) => value)).filter(isFiniteNumber);

/** All series share the slots of the longest. Labels get their room beyond the margins. */
export function layOutLines(series: readonly LineChartSeries[], options: MiniLineOptions) {
  const { width, height, showXLabels, showYLabels, referenceLine, scale, formatValue } = options;
  // Only a strictly longer series replaces the current one, so among equals the first supplies the
  // labels.
  const slots = series
    .reduce<readonly LineChartPoint[]>(
      (longest, { points }) => (points.length > longest.length ? points : longest),
      [],
    )
    .map(({ label }) => label);

  // Works out to X_LABELS_HEIGHT with labels and to PAD_BOTTOM without; the padding is not added
  // twice.
  const foot = PAD_BOTTOM + (showXLabels ? X_LABELS_HEIGHT - PAD_BOTTOM : 0);
  // A height of 100 without x labels leaves 100 - 8 - 4 = 88. The floor of 1 keeps the scale from
  // collapsing or turning over in a very low chart.
  const plotH = Math.max(1, height - PAD_TOP - foot);
  // Including the reference line stretches the axis to it: values 10 and 20 with a line at 60 give
  // an axis from 0 to 60.
  const values = [...scoredValues(series), referenceLine].filter(isFiniteNumber);
  const { domain } = valueAxis(values, { ...scale, length: plotH, format: formatValue });
  const ends = showYLabels ? [domain.min, domain.max] : [];
  const ticks = ends.map((value) => ({ value, label: formatValue(value) }));

  // The gutter depends on the formatted tick labels, so the axis has to be settled before this
  // point.
  const left = PAD_LEFT + (showYLabels ? gutterFor(ticks.map(({ label }) => label)) : 0);
  const { svgW, chartW, step, toX } = chartLayout({
    containerWidth: width,
    height: plotH,
    padding: { left, right: PAD_RIGHT, top: PAD_TOP, bottom: foot },
    pointCount: slots.length,
  });
  // Thins the labels by the widest one plus a gap, counting from the first slot, so that
  // neighbours do not collide.
  const every = axisLabelEvery(1, step, widestText(slots) + X_LABEL_GAP);
  const xLabels = slots.map((text, i) => ({ x: toX(i), text })).filter((_, i) => i % every === 0);

  // The width is the one chartLayout returns, which the drawing must use in place of the measured
  // one. The value scale runs from the bottom edge to the top, because y grows downwards in SVG.
  return {
    width: svgW,
    left,
    right: left + chartW,
    top: PAD_TOP,
    bottom: PAD_TOP + plotH,
    step,
    toX,
    y: linearScale(domain, PAD_TOP + plotH, PAD_TOP),
    slots,
    ticks,
    xLabels: showXLabels ? xLabels : [],
    lines: series.map((line, key) => ({
      ...line,
      key,
      runs: pointRuns(line.points.map(({ value }) => value)),
    })),
  };
}

export type MiniLineLayout = ReturnType<typeof layOutLines>;
