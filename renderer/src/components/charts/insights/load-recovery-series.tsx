/*
 * Shows load as bars and recovery as points over the same days, each with its own scale: load on
 * the left, score on the right. Both find their place across through centreX, so a day's point
 * stands over the middle of its bar. The two are filtered separately, and a day can have a bar
 * without a point or the reverse. Each entry keeps its day's index, so gaps stay open and nothing
 * moves up.
 */
import { cn } from '@/lib/cn';
import { formatNumber } from '@/lib/format';
import { knownPoints } from '@/lib/point-runs';
import { ChartNotice } from '../drawing/chart-notice';
import { Drawing } from '../drawing/drawing';
import { INK, STROKE } from '../drawing/ink';
import { Label, TEXT_MIDDLE } from '../drawing/label';
import { textWidth } from '../drawing/text-width';
import { type LoadRecoveryDay, loadMax, recoveryPlot, SCORE_MAX } from './load-recovery';

const SERIES_W = 320;
const SERIES_H = 170;
const SERIES_PAD = { top: 10, right: 30, bottom: 22, left: 32 };
/**
 * The plot is 138 high, from 10 to 148, and 258 wide, from 32 to 290. Both scales share these
 * edges.
 */
const { left, right, top, bottom, scoreY } = recoveryPlot(SERIES_W, SERIES_H, SERIES_PAD);

/**
 * The labels end at this x, so it is also the width they may take. The top label is squeezed to it
 * when its text is wider.
 */
const LOAD_AXIS = { x: left - 4, textAnchor: 'end' } as const;
const SCORE_AXIS = { x: right + 4, textAnchor: 'start', fill: INK.accentText } as const;

export interface LoadRecoverySeriesProps {
  /** The oldest first. */
  days: readonly LoadRecoveryDay[];
  loadLabel?: string;
  scoreLabel?: string;
  emptyLabel?: string;
  ariaLabel?: string;
  className?: string;
}

/** Load as bars, recovery as points. A line would draw scores for nights that nobody measured. */
export function LoadRecoverySeries(props: LoadRecoverySeriesProps) {
  const { days, loadLabel, scoreLabel, emptyLabel, ariaLabel = '', className } = props;
  // Has to come before the slot is computed, which divides by the number of days.
  if (days.length === 0) {
    return (
      <ChartNotice data-mark="load-recovery-series-empty" className={className}>
        {emptyLabel}
      </ChartNotice>
    );
  }
  const slot = (right - left) / days.length;
  // Bars take 62 percent of their slot: with 30 days a slot is 8.6 and a bar about 5.3 wide. The
  // lower limit keeps bars visible in very long series, from about 267 days on.
  const barWidth = Math.max(0.62 * slot, 0.6);
  const centreX = (i: number) => left + (i + 0.5) * slot;
  // Covers all days, also those without a score, since their bars are drawn too.
  const highest = loadMax(days);
  const highestText = formatNumber(highest, 0);
  // A load of 0 or NaN fails `> 0` and becomes null, which knownPoints leaves out. The highest
  // load fills the whole plot, and half of it gives 69.
  const bars = knownPoints(days.map(({ au }) => (au > 0 ? (au / highest) * (bottom - top) : null)));

  return (
    <Drawing
      data-mark="load-recovery-series"
      width={SERIES_W}
      height={SERIES_H}
      label={ariaLabel}
      className={cn('h-auto w-full', className)}
    >
      {[bottom, (top + bottom) / 2, top].map((y) => (
        <line key={y} x1={left} x2={right} y1={y} y2={y} {...STROKE.grid} />
      ))}
      {bars.map(({ i, value: height }) => (
        <rect
          key={i}
          data-mark="load-recovery-bar"
          x={(centreX(i) - barWidth / 2).toFixed(2)}
          y={(bottom - height).toFixed(2)}
          width={barWidth.toFixed(2)}
          height={height.toFixed(2)}
          fill={INK.past}
        />
      ))}
      {knownPoints(days.map(({ score }) => score)).map(({ i, value }) => (
        <circle
          key={i}
          data-mark="load-recovery-score-point"
          cx={centreX(i).toFixed(2)}
          cy={scoreY(value).toFixed(2)}
          r={2.5}
          fill={INK.accent}
        />
      ))}
      <Label
        {...LOAD_AXIS}
        y={top + TEXT_MIDDLE}
        // Four digits are wider than the gutter.
        textLength={textWidth(highestText) > LOAD_AXIS.x ? LOAD_AXIS.x : undefined}
        lengthAdjust="spacingAndGlyphs"
      >
        {highestText}
      </Label>
      <Label {...LOAD_AXIS} y={bottom}>
        0
      </Label>
      <Label {...SCORE_AXIS} y={top + TEXT_MIDDLE}>
        {SCORE_MAX}
      </Label>
      <Label {...SCORE_AXIS} y={bottom}>
        0
      </Label>
      <Label x={left} y={SERIES_H - 2} textAnchor="start">
        {loadLabel}
      </Label>
      <Label x={right} y={SERIES_H - 2} textAnchor="end" fill={INK.accentText}>
        {scoreLabel}
      </Label>
    </Drawing>
  );
}
