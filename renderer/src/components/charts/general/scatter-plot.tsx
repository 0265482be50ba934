/*
 * Plots points over two value axes, with a tooltip for the dot nearest the pointer. ScatterPlot
 * first drops points without finite coordinates and sorts the rest, then builds the axes and
 * scales, and from these the pixel position of each dot. The dots are drawn as one path per
 * colour, so they take no pointer events of their own. HoverLayer instead asks nearestDot for an
 * index and passes it on to the details and the text. That index counts in `points` and `dots`
 * alike, so both must keep the same order.
 */
import { groupBy } from '@shared/core/group-by';
import { isFiniteNumber } from '@shared/core/guards';
import { useTranslation } from 'react-i18next';
import { useMeasuredWidth } from '@/hooks/use-measured-width';
import { formatUpTo, NO_VALUE } from '@/lib/format';
import { gutterFor, X_LABELS_HEIGHT, XLabels, YGrid } from '../drawing/axes';
import { ChartNotice } from '../drawing/chart-notice';
import { linearScale } from '../drawing/coordinates';
import { Drawing, MEASURED_BOX, MIN_CHART_WIDTH } from '../drawing/drawing';
import { INK } from '../drawing/ink';
import { Label, TEXT_MIDDLE } from '../drawing/label';
import { valueAxis } from '../drawing/value-axis';
import { HoverLayer, HoverMark, TooltipRow } from './hover-layer';

const CAPTION_HEIGHT = 16;
/**
 * Keeps the y caption, which is written above the plot, clear of the topmost grid line and dots.
 */
const PAD_TOP = CAPTION_HEIGHT + 12;
const PAD_RIGHT = 8;
/**
 * The stroke width of the dots' path. With round caps, a stroke without length shows as a circle
 * of this diameter.
 */
const DOT_SIZE = 7;
/** How close the pointer must come to a dot, in pixels. */
const REACH = 12;

export interface ScatterPoint {
  readonly id: string;
  readonly x: number;
  readonly y: number;
  readonly label: string;
  readonly color?: string;
}

export interface ScatterPlotProps {
  points: readonly ScatterPoint[];
  xLabel: string;
  yLabel: string;
  formatY?: (value: number) => string;
  height?: number;
}

interface Dot {
  readonly cx: number;
  readonly cy: number;
}

/** Of equally near dots the last, which is on top. */
function nearestDot(dots: readonly Dot[], x: number, y: number): number | null {
  let nearest: number | null = null;
  // Squares are compared with squares, which spares the root: a dot counts up to 12 pixels away,
  // so up to 144 here.
  let least = REACH ** 2;
  dots.forEach(({ cx, cy }, index) => {
    const distance = (cx - x) ** 2 + (cy - y) ** 2;
    // `<=` rather than `<` lets a later dot at the same distance replace an earlier one, and
    // includes a dot exactly at the limit.
    if (distance <= least) [nearest, least] = [index, distance];
  });
  return nearest;
}

/** Round-capped strokes without length: an element for each of thousands of dots is slow to show. */
const dotsPath = (dots: readonly Dot[]): string =>
  [...new Set(dots.map(({ cx, cy }) => `M${Math.round(cx)} ${Math.round(cy)}h0`))].join('');

/**
 * Names beyond this are only counted in the tooltip: with eight dots at one place it lists six and
 * adds +2.
 */
const MAX_NAMES = 6;

/** Dots at one place hide each other. */
const namesAt = (dots: readonly (Dot & { point: ScatterPoint })[], at: Dot): string[] =>
  dots
    .filter(({ cx, cy }) => Math.abs(cx - at.cx) < 1 && Math.abs(cy - at.cy) < 1)
    .map(({ point }) => point.label);

const plainNumber = (value: number) => formatUpTo(value, 2);

/** One dot for each subject over two value axes. */
export function ScatterPlot(props: ScatterPlotProps) {
  const { xLabel, yLabel, formatY = plainNumber, height = 280 } = props;
  const { t } = useTranslation();
  const [ref, width] = useMeasuredWidth({ minWidth: MIN_CHART_WIDTH });
  // In the order in which keys lead from dot to dot.
  const points = props.points
    .filter(({ x, y }) => isFiniteNumber(x) && isFiniteNumber(y))
    .toSorted((a, b) => a.x - b.x || a.y - b.y);
  if (points.length === 0) {
    return <ChartNotice style={{ height }}>{t('common.noData')}</ChartNotice>;
  }

  // Both axes take their domain from the plotted points alone, so a point dropped above cannot
  // stretch them.
  const axisOf = (name: 'x' | 'y', length: number, format: (value: number) => string) =>
    valueAxis(
      points.map((point) => point[name]),
      { length, format },
    );
  const bottom = height - X_LABELS_HEIGHT - CAPTION_HEIGHT;
  // The y axis has to come first: its tick labels set the width of the left gutter, and only then
  // is the length of the x axis known.
  const yAxis = axisOf('y', bottom - PAD_TOP, formatY);
  const left = gutterFor(yAxis.ticks.map(({ label }) => label));
  const right = width - PAD_RIGHT;
  const xAxis = axisOf('x', right - left, plainNumber);
  const x = linearScale(xAxis.domain, left, right);
  // The range runs from bottom to top because pixels count downwards while values grow upwards.
  const y = linearScale(yAxis.domain, bottom, PAD_TOP);
  const dots = points.map((point) => ({ point, cx: x(point.x), cy: y(point.y) }));
  const xLabels = xAxis.ticks.map(({ value }) => ({ x: x(value), text: plainNumber(value) }));

  // The text for one place, by its index in the sorted points. An index without a point gives the
  // placeholder instead of failing.
  const textAt = (index: number) => {
    const point = points[index];
    return point
      ? `${point.label}: ${xLabel} ${plainNumber(point.x)}, ${yLabel} ${formatY(point.y)}`
      : NO_VALUE;
  };
  const details = (index: number) => {
    const dot = dots[index];
    if (!dot) return null;
    // Includes the dot itself and those less than a pixel away on both axes, as the pointer cannot
    // tell them apart. The two value rows below show the numbers of the chosen dot only.
    const names = namesAt(dots, dot);
    return (
      <HoverMark
        key={dot.point.id}
        className="-translate-1/2 size-3 rounded-full border-2 border-foreground"
        style={{ left: dot.cx, top: dot.cy }}
      >
        <div className="whitespace-pre-line font-medium">
          {names.slice(0, MAX_NAMES).join('\n')}
        </div>
        {names.length > MAX_NAMES && <div>+{names.length - MAX_NAMES}</div>}
        <TooltipRow name={xLabel} value={plainNumber(dot.point.x)} />
        <TooltipRow name={yLabel} value={formatY(dot.point.y)} />
      </HoverMark>
    );
  };

  return (
    <div ref={ref} className={MEASURED_BOX}>
      <Drawing width={width} height={height}>
        <YGrid ticks={yAxis.ticks} left={left} right={right} y={y} />
        <XLabels labels={xLabels} width={width} bottom={bottom} />
        <Label x={0} y={CAPTION_HEIGHT - TEXT_MIDDLE} textAnchor="start" fill={INK.subtle}>
          {yLabel}
        </Label>
        <Label x={(left + right) / 2} y={height - TEXT_MIDDLE} fill={INK.subtle}>
          {xLabel}
        </Label>
        <g
          data-mark="scatter-dots"
          stroke={INK.accent}
          strokeOpacity={0.8}
          strokeWidth={DOT_SIZE}
          strokeLinecap="round"
        >
          {[...groupBy(dots, ({ point }) => point.color)].map(([color, own]) => (
            <path key={color ?? ''} d={dotsPath(own)} stroke={color} />
          ))}
        </g>
      </Drawing>
      <HoverLayer
        indexAt={(atX, atY) => nearestDot(dots, atX, atY)}
        places={{ label: `${yLabel} / ${xLabel}`, last: points.length - 1, textAt }}
      >
        {details}
      </HoverLayer>
    </div>
  );
}
