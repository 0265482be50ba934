/*
 * Plots each day's recovery score against its load and crosses the two medians as reference lines.
 * Days without both numbers are dropped first, and the medians, the load axis and the points all
 * use what remains. The frame and the score scale come from recoveryPlot and are computed once for
 * the module, since the drawing has a fixed size and is scaled by CSS. Only the load scale depends
 * on the data.
 */
import { isFiniteNumber } from '@shared/core/guards';
import { cn } from '@/lib/cn';
import { formatNumber } from '@/lib/format';
import { ChartNotice } from '../drawing/chart-notice';
import { linearScale } from '../drawing/coordinates';
import { Drawing } from '../drawing/drawing';
import { INK, STROKE } from '../drawing/ink';
import { HALO, Label, TEXT_MIDDLE } from '../drawing/label';
import {
  type LoadRecoveryDay,
  loadMax,
  medianOf,
  RECENT_DAYS,
  recoveryPlot,
  SCORE_MAX,
} from './load-recovery';

const SCATTER_W = 320;
const SCATTER_H = 200;
const SCATTER_PAD = { top: 10, right: 12, bottom: 24, left: 32 };
/**
 * The plot reaches from 32 to 308 across and from 10 to 176 down. scoreY maps a score to its
 * height within it.
 */
const { left, right, top, bottom, scoreY } = recoveryPlot(SCATTER_W, SCATTER_H, SCATTER_PAD);
const FOOT_Y = bottom + 18;

export interface LoadRecoveryScatterProps {
  /** The oldest first. */
  days: readonly LoadRecoveryDay[];
  /** So many of the last days get the accent, unless a day says itself whether it is recent. */
  recentDays?: number;
  xLabel?: string;
  yLabel?: string;
  emptyLabel?: string;
  ariaLabel?: string;
  className?: string;
}

/** Recovery by the day's load. The only reference is the cross of the client's own medians. */
export function LoadRecoveryScatter(props: LoadRecoveryScatterProps) {
  const { days, recentDays = RECENT_DAYS, xLabel, yLabel, ariaLabel = '', className } = props;
  // `i` counts all days, not only the plotted ones: of four days with recentDays 2, the last two
  // are recent even if one has no score. `??` lets a day's own false win over its position.
  const plotted = days.flatMap(({ day, au, score, isRecent }, i) =>
    isFiniteNumber(score) && isFiniteNumber(au)
      ? { day, au, score, isRecent: isRecent ?? i >= days.length - recentDays }
      : [],
  );
  const medianLoad = medianOf(plotted.map(({ au }) => au));
  const medianScore = medianOf(plotted.map(({ score }) => score));
  // Happens when no day is left to plot. Both medians come from the same list, so they are missing
  // together, and the check also narrows their types for the code below.
  if (medianLoad === null || medianScore === null) {
    return (
      <ChartNotice data-mark="load-recovery-scatter-empty" className={className}>
        {props.emptyLabel}
      </ChartNotice>
    );
  }
  // Taken from the plotted days, so a heavy day without a score does not squeeze the others to the
  // left.
  const highest = loadMax(plotted);
  const scale = linearScale({ min: 0, max: highest }, left, right);
  // A negative load is drawn at the left edge instead of outside the frame.
  const loadX = (au: number) => scale(Math.max(0, au));
  const [crossX, crossY] = [loadX(medianLoad), scoreY(medianScore)];

  return (
    <Drawing
      width={SCATTER_W}
      height={SCATTER_H}
      label={ariaLabel}
      className={cn('h-auto w-full', className)}
    >
      <path d={`M${left},${top}V${bottom}H${right}`} fill="none" {...STROKE.grid} />
      <line
        data-mark="load-recovery-median-x"
        {...{ x1: crossX, x2: crossX, y1: top, y2: bottom }}
        {...STROKE.mean}
      />
      <line
        data-mark="load-recovery-median-y"
        {...{ x1: left, x2: right, y1: crossY, y2: crossY }}
        {...STROKE.mean}
      />
      <Label x={left + 6} y={top + TEXT_MIDDLE} textAnchor="start" {...HALO}>
        {yLabel}
      </Label>
      {plotted.map(({ day, au, score, isRecent }) => (
        <circle
          key={day}
          data-mark={isRecent ? 'load-recovery-point-recent' : 'load-recovery-point'}
          cx={loadX(au).toFixed(2)}
          cy={scoreY(score).toFixed(2)}
          r={2.5}
          fill={isRecent ? INK.accent : INK.foreground}
        />
      ))}
      <Label x={left - 4} y={top + TEXT_MIDDLE} textAnchor="end">
        {SCORE_MAX}
      </Label>
      <Label x={left - 4} y={bottom} textAnchor="end">
        0
      </Label>
      <Label x={right} y={FOOT_Y} textAnchor="end">
        {formatNumber(highest, 0)}
      </Label>
      <Label x={(left + right) / 2} y={FOOT_Y}>
        {xLabel}
      </Label>
    </Drawing>
  );
}
