/*
 * Draws positive values as segments of a ring, with an optional legend and text in the middle.
 * DonutChart derives the radius from size and thickness, and arcsOf turns the values into dash
 * patterns for circles that lie exactly on top of one another. The ring and the legend read the
 * same arcs, so a segment left out of one is missing from the other too.
 */
import { sum } from '@shared/core/numbers';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { cn } from '@/lib/cn';
import { asFigure } from '@/lib/format';
import { keyedBy } from '@/lib/keyed-by';
import { ChartNotice } from '../drawing/chart-notice';
import { Drawing } from '../drawing/drawing';
import { INK } from '../drawing/ink';

/**
 * Length along the circle left open after a segment, in the units of size.
 */
const GAP = 2;
/** What a segment shows at least, however small its share. */
const SLIVER = 1;

export interface DonutSegment {
  readonly label: string;
  /** Drawn and counted only above 0. */
  readonly value: number;
  readonly color: string;
}

export interface DonutChartProps {
  segments: readonly DonutSegment[];
  size?: number;
  thickness?: number;
  centerLabel?: ReactNode;
  centerSub?: ReactNode;
  showLegend?: boolean;
  className?: string;
}

/** Each segment is one dash of a whole circle. */
function arcsOf(segments: readonly DonutSegment[], circumference: number) {
  // Keys are given to the full list before the filter, so they do not depend on which segments are
  // currently above 0.
  const drawn = keyedBy(segments, ({ label }) => label).filter(({ value }) => value > 0);
  const total = sum(drawn.map(({ value }) => value));
  // A single segment closes the ring without a gap.
  const gap = drawn.length > 1 ? GAP : 0;
  let start = 0;
  return drawn.map((segment) => {
    // With a circumference of 289.03, values 1000 and 3 get lengths 288.16 and 0.86. The first
    // shows 286.16 after the gap; the second would fall below zero and shows SLIVER instead.
    const length = (segment.value / total) * circumference;
    const shown = Math.max(SLIVER, length - gap);
    const dash = [shown, circumference - shown];
    // A negative offset pushes the dash forward along the circle, to where the previous segment
    // ended.
    const offset = -start;
    // Advances by the true length, not the shown one, so gaps and slivers do not shift the
    // segments that follow.
    start += length;
    return { ...segment, dash: dash.map((n) => n.toFixed(2)).join(' '), offset: offset.toFixed(2) };
  });
}

/** Shares of a whole, clockwise from 12 o'clock. */
export function DonutChart({
  segments,
  size = 120,
  thickness = 28,
  centerLabel,
  centerSub,
  showLegend = true,
  className,
}: DonutChartProps) {
  const { t } = useTranslation();
  // The stroke straddles this radius, so half the thickness has to fit outside it: 120 and 28 give
  // 46, and 46 + 14 reaches the edge at 60.
  const r = (size - thickness) / 2;
  // Butt caps: round ones would cover a small segment with its neighbours.
  const ring = { cx: size / 2, cy: size / 2, r, fill: 'none', strokeWidth: thickness };
  const arcs = arcsOf(segments, 2 * Math.PI * r);
  const outer = cn('flex flex-col items-center gap-3', className);

  // Also reached when segments exist but none is above 0. The centre texts and the legend are left
  // out then.
  if (arcs.length === 0) {
    return (
      <div className={outer}>
        <Drawing width={size} height={size}>
          <circle data-mark="donut-empty" {...ring} stroke={INK.track} />
        </Drawing>
        <ChartNotice className="py-0">{t('common.noData')}</ChartNotice>
      </div>
    );
  }
  // An SVG circle starts its stroke at 3 o'clock, hence the quarter turn back. It applies to the
  // drawing alone, so the centre texts, laid over it, stay upright.
  return (
    <div className={outer}>
      <div className="relative">
        <Drawing width={size} height={size} className="-rotate-90">
          {arcs.map(({ key, color, dash, offset }) => (
            <circle
              key={key}
              data-mark="donut-segment"
              {...ring}
              stroke={color}
              strokeDasharray={dash}
              strokeDashoffset={offset}
              className="transition-[stroke-dasharray,stroke-dashoffset] duration-500"
            />
          ))}
        </Drawing>
        <div className="absolute inset-0 flex flex-col items-center justify-center">
          <span className="figures font-semibold text-base">{asFigure(centerLabel)}</span>
          <span className="text-2xs text-foreground-muted">{centerSub}</span>
        </div>
      </div>
      {showLegend && (
        <ul className="flex flex-wrap justify-center gap-x-3 gap-y-1 text-2xs">
          {arcs.map(({ key, label, value, color }) => (
            <li key={key} className="flex items-center gap-1">
              <span
                aria-hidden
                className="size-[0.5rem] rounded-full"
                style={{ background: color }}
              />
              <span className="text-foreground-muted">{label}</span>
              <span className="figures font-medium">{asFigure(value)}</span>
            </li>
          ))}
        </ul>
      )}
    </div>
  );
}
