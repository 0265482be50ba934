/*
 * Draws one or several series as small lines with an optional filled area, value labels, reference
 * line and tooltip. MiniLineChart measures its width, has layOutLines compute the geometry and
 * passes that plot to the parts that draw, so they agree on one scale. HoverLayer lies over the
 * drawing and holds the active slot; readingsAt supplies the values there, both to the tooltip in
 * SlotDetails and to the text for screen readers.
 */
import { isFiniteNumber } from '@shared/core/guards';
import { clamp } from '@shared/core/numbers';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useMeasuredWidth } from '@/hooks/use-measured-width';
import { cn } from '@/lib/cn';
import { formatUpTo, NO_VALUE } from '@/lib/format';
import type { PointRun } from '@/lib/point-runs';
import { XLabels, YGrid } from '../drawing/axes';
import { ChartNotice } from '../drawing/chart-notice';
import { pointList, type Vertex } from '../drawing/coordinates';
import { Drawing, MEASURED_BOX, MIN_CHART_WIDTH } from '../drawing/drawing';
import { INK, STROKE } from '../drawing/ink';
import { HALO, Label } from '../drawing/label';
import { HoverLayer, HoverMark, TooltipRow } from './hover-layer';
import {
  type FixedScale,
  type LineChartPoint,
  type LineChartSeries,
  layOutLines,
  type MiniLineLayout,
  scoredValues,
} from './mini-line-layout';

export interface MiniLineChartProps {
  /** The accessible name. */
  label: string;
  /** One series, in `color`. */
  points?: readonly LineChartPoint[];
  /** Several, instead of `points`. */
  series?: readonly LineChartSeries[];
  /** Of the whole drawing, labels included. */
  height?: number;
  fill?: boolean;
  color?: string;
  showXLabels?: boolean;
  showYLabels?: boolean;
  referenceLine?: number;
  referenceLabel?: string;
  /** The ends of the value axis, which otherwise hugs the values. */
  scale?: FixedScale;
  /** For the y labels and the tooltip. */
  formatValue?: (value: number) => string;
  /**
   * Read on the first render only, as the initial state; switching it on later has no effect.
   */
  animate?: boolean;
  className?: string;
}

/** A small line or area chart whose lines break at every gap. */
export function MiniLineChart({
  label,
  points = [],
  color = INK.accent,
  series = [{ points, color }],
  height = 100,
  fill = false,
  showXLabels = false,
  showYLabels = false,
  referenceLine,
  referenceLabel,
  scale,
  formatValue = (value) => formatUpTo(value, 1),
  animate = false,
  className,
}: MiniLineChartProps) {
  // The hooks have to run before the early return for sparse data, since React needs the same
  // hooks in the same order on each render.
  const { t } = useTranslation();
  const [ref, width] = useMeasuredWidth({ minWidth: MIN_CHART_WIDTH });
  // Taken off afterwards: a browser would play it again whenever a hidden tab is shown.
  const [isDrawingIn, setDrawingIn] = useState(animate);
  // Counts values across the series together, so two series of one value each pass and appear as
  // two dots.
  if (scoredValues(series).length < 2) {
    return (
      <ChartNotice className={className} style={{ height }}>
        {t('charts.notEnoughData')}
      </ChartNotice>
    );
  }

  const options = { width, height, showXLabels, showYLabels, referenceLine, scale, formatValue };
  const plot = layOutLines(series, options);
  const { left, right, bottom, step, slots } = plot;
  // Picks the nearest slot: with left 4 and step 296, x = 280 gives 276 / 296 = 0.93, hence slot
  // 1. The fallback avoids dividing by a step of 0, and the clamp sends positions in the margins
  // to the first or last slot.
  const slotAt = (x: number) => clamp(Math.round((x - left) / (step || 1)), 0, slots.length - 1);

  return (
    <div ref={ref} className={cn(MEASURED_BOX, className)}>
      <Drawing width={plot.width} height={height}>
        <YGrid ticks={plot.ticks} left={left} right={right} y={plot.y} />
        <XLabels labels={plot.xLabels} width={plot.width} bottom={bottom} />
        <g
          className={cn(isDrawingIn && 'motion-safe:animate-draw-in')}
          onAnimationEnd={() => setDrawingIn(false)}
        >
          {plot.lines.flatMap(({ key, runs, color }) =>
            runs.map((run) => (
              <Run key={`${key}:${run[0]?.i}`} plot={plot} run={run} color={color} fill={fill} />
            )),
          )}
        </g>
        {isFiniteNumber(referenceLine) && (
          <Reference plot={plot} value={referenceLine} label={referenceLabel} />
        )}
      </Drawing>
      <HoverLayer
        indexAt={slotAt}
        places={{
          label,
          last: slots.length - 1,
          // Built from the same readings as the tooltip, so that both report the same values.
          textAt: (slot) => slotText(slots[slot], readingsAt(plot, slot, formatValue)),
        }}
      >
        {(slot) => (
          <SlotDetails
            key={slot}
            plot={plot}
            slot={slot}
            readings={readingsAt(plot, slot, formatValue)}
          />
        )}
      </HoverLayer>
    </div>
  );
}

/**
 * Taken by the parts that place marks. They convert slots and values through the plot and do no
 * scaling of their own.
 */
interface OnPlot {
  plot: MiniLineLayout;
}

/**
 * Draws one unbroken stretch of a series. Gaps have already been split off in the layout, so the
 * vertices can be joined without checks.
 */
function Run({ plot, run, color, fill }: OnPlot & { run: PointRun; color: string; fill: boolean }) {
  const vertices = run.map(({ i, value }): Vertex => [plot.toX(i), plot.y(value)]);
  const [first, last] = [vertices[0], vertices.at(-1)];
  if (!first || !last) return null;
  // Compares the two tuples by identity, which holds only if the run has a single vertex. Two
  // points with equal coordinates remain a line.
  if (first === last) {
    return <circle data-mark="line-dot" cx={first[0]} cy={first[1]} r={2} fill={color} />;
  }
  // Runs along the line, then down at the last x and back along the bottom to the first x.
  // Swapping the two corners would make the outline cross itself.
  const area = pointList([...vertices, [last[0], plot.bottom], [first[0], plot.bottom]]);
  return (
    <>
      {fill && <polygon data-mark="line-area" points={area} fill={color} opacity={0.12} />}
      <polyline data-mark="line" points={pointList(vertices)} stroke={color} {...STROKE.series} />
    </>
  );
}

/**
 * The value also goes into layOutLines, where it takes part in choosing the axis, so the scale
 * used here already accounts for it.
 */
function Reference({ plot, value, label }: OnPlot & { value: number; label?: string }) {
  const y = plot.y(value);
  // The label normally sits 4 above the line. Near the top it would be cut off, so it goes below:
  // a line at 16 puts the text at 12, a line at 10 puts it at 23.
  const hasRoomAbove = y >= 16;
  return (
    <g data-mark="reference-line">
      <line x1={plot.left} x2={plot.right} y1={y} y2={y} {...STROKE.mean} />
      <Label x={plot.right} y={hasRoomAbove ? y - 4 : y + 13} textAnchor="end" {...HALO}>
        {label}
      </Label>
    </g>
  );
}

/** Of every series that is long enough. */
const readingsAt = (
  { lines }: MiniLineLayout,
  slot: number,
  formatValue: (value: number) => string,
) =>
  lines
    .filter(({ points }) => slot < points.length)
    .map(({ key, color, label, points }) => {
      // Null is a gap and reads as NO_VALUE. A series that ends before this slot was filtered out
      // above and gets no entry, so a gap and an end look different.
      const value = points[slot]?.value;
      return {
        key,
        color,
        label,
        value,
        text: isFiniteNumber(value) ? formatValue(value) : NO_VALUE,
      };
    });

/**
 * Inferred from readingsAt, so a field added there reaches the tooltip and the spoken text without
 * a second declaration.
 */
type Readings = ReturnType<typeof readingsAt>;

/** "12 Aug: May 80%, March 75%". */
const slotText = (slot: string | undefined, readings: Readings): string =>
  `${slot}: ${readings.map(({ label, text }) => (label ? `${label} ${text}` : text)).join(', ')}`;

/**
 * The caller keys this by slot, so moving to another slot mounts it anew and the tooltip finds its
 * new position.
 */
function SlotDetails({ plot, slot, readings }: OnPlot & { slot: number; readings: Readings }) {
  // The series may have become shorter under a resting pointer.
  if (readings.length === 0) return null;
  // Shared by the vertical rule and the dots, which keeps them on one x. A series with a gap here
  // has a row in the tooltip but no dot.
  const left = plot.toX(slot);
  return (
    <>
      <HoverMark
        className="w-px bg-edge"
        style={{ left, top: plot.top, height: plot.bottom - plot.top }}
      >
        <div className="text-foreground-muted">{plot.slots[slot]}</div>
        {readings.map(({ key, color, label, text }) => (
          <TooltipRow
            key={key}
            color={readings.length > 1 ? color : undefined}
            name={label}
            value={text}
          />
        ))}
      </HoverMark>
      {readings.map(
        ({ key, color, value }) =>
          isFiniteNumber(value) && (
            <span
              key={key}
              className="-translate-1/2 absolute size-1.5 rounded-full"
              style={{ left, top: plot.y(value), background: color }}
            />
          ),
      )}
    </>
  );
}
