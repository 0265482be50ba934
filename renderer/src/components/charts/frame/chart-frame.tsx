import type { ReactNode } from 'react';
import { useMeasuredWidth } from '@/hooks/use-measured-width';
import type { ChartPadding } from '@/lib/chart-geometry';
import { cn } from '@/lib/cn';
import { gutterFor, X_LABELS_HEIGHT, XLabels, YGrid } from '../drawing/axes';
import { linearScale } from '../drawing/coordinates';
import { Drawing, MEASURED_BOX, MIN_CHART_WIDTH } from '../drawing/drawing';
import { INK, STROKE } from '../drawing/ink';
import { type ValueAxisOptions, valueAxis } from '../drawing/value-axis';
import { ChartScrubber } from './chart-scrubber';
import type { PlotGeometry } from './plot-geometry';

export const DEFAULT_CHART_WIDTH = 600;
export const METRIC_CHART_HEIGHT = 220;

/** The top holds the label of the highest value. The left grows with the y labels. */
export const CHART_PAD: ChartPadding = { left: 28, right: 4, top: 20, bottom: X_LABELS_HEIGHT };

export interface ChartFrameProps {
  /** Of the whole drawing, axis labels included. */
  height: number;
  /** Slots on the x axis. */
  count: number;
  /** Every value that a mark will be drawn at. */
  domainValues: readonly number[];
  includeZero?: boolean;
  /** For a y axis that does not just fit the values. */
  scale?: Pick<ValueAxisOptions, 'floor' | 'ceil' | 'steps' | 'minStep' | 'minSpan' | 'unit'>;
  /** The least room for the y labels. */
  gutter?: number;
  /** Pixels kept free below the lowest value, for a label that hangs under its mark. */
  footroom?: number;
  todayIndex: number | null;
  xLabelAt: (index: number) => string | null;
  /** Without it the y axis has no labels. */
  formatY?: (value: number) => string;
  activeIndex: number | null;
  onScrub?: (index: number | null) => void;
  /** Marks that can be pressed: an image would hide them from assistive technology. */
  hasControls?: boolean;
  ariaLabel: string;
  className?: string;
  children: (plot: PlotGeometry) => ReactNode;
}

function layOut(props: ChartFrameProps, width: number) {
  const { height, count, includeZero, formatY, gutter = CHART_PAD.left, footroom = 0 } = props;
  const { top, right, bottom } = CHART_PAD;
  const plotH = Math.max(1, height - top - bottom);
  const axis = { ...props.scale, includeZero, length: plotH, format: formatY };
  const { domain, ticks } = valueAxis(props.domainValues, axis);

  const labels = ticks.flatMap(({ label }) => label ?? []);
  const left = labels.length > 0 ? Math.max(gutter, Math.min(gutterFor(labels), width / 3)) : right;
  const plotW = Math.max(1, width - left - right);
  const slot = count > 0 ? plotW / count : 0;
  const plot: PlotGeometry = {
    left,
    top,
    plotW,
    plotH,
    slot,
    bandX: (index) => left + index * slot,
    centreX: (index) => left + (index + 0.5) * slot,
    y: linearScale(domain, top + plotH - footroom, top),
  };
  return { plot, ticks };
}

/** What the metric charts share: grid, axes, today's column and scrubbing, at the measured width. */
export function ChartFrame(props: ChartFrameProps) {
  const { height, count, todayIndex, activeIndex, xLabelAt, onScrub } = props;
  const [ref, width] = useMeasuredWidth({
    initialWidth: DEFAULT_CHART_WIDTH,
    minWidth: MIN_CHART_WIDTH,
  });
  const { plot, ticks } = layOut(props, width);
  const { left, top, plotW, plotH, slot, bandX, centreX } = plot;
  const [right, bottom] = [left + plotW, top + plotH];

  const isSlot = (index: number | null): index is number =>
    index !== null && index >= 0 && index < count;
  const xLabels = Array.from({ length: count }, (_, index) => ({
    x: centreX(index),
    text: xLabelAt(index) ?? '',
  })).filter(({ text }) => text !== '');
  const marks = props.children(plot);

  return (
    <div ref={ref} className={cn(MEASURED_BOX, props.className)}>
      <Drawing
        width={width}
        height={height}
        label={props.ariaLabel}
        role={props.hasControls ? 'group' : 'img'}
        className="touch-pan-y"
      >
        {isSlot(todayIndex) && (
          <rect
            data-mark="today-column"
            x={bandX(todayIndex)}
            y={top}
            width={slot}
            height={plotH}
            fill={INK.today}
          />
        )}
        <YGrid ticks={ticks} left={left} right={right} y={plot.y} />
        <line data-mark="axis-rule" x1={left} x2={right} y1={bottom} y2={bottom} {...STROKE.grid} />
        <XLabels labels={xLabels} width={width} bottom={bottom} />
        {isSlot(activeIndex) && (
          <line
            data-mark="scrub-line"
            x1={centreX(activeIndex)}
            x2={centreX(activeIndex)}
            y1={top}
            y2={bottom}
            opacity={0.5}
            {...STROKE.thin}
          />
        )}
        {onScrub ? (
          <ChartScrubber {...{ left, top, plotW, plotH, count, slot, onScrub }}>
            {marks}
          </ChartScrubber>
        ) : (
          marks
        )}
      </Drawing>
    </div>
  );
}
