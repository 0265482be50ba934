/*
 * Draws a few nights as narrow bars with a label under each and an optional line for the mean.
 * Each night gets a slot of fixed width, its stages are stacked by stackStages, and one scale for
 * all the nights turns minutes into heights. A night without any minutes keeps its slot and label.
 */
import { isFiniteNumber } from '@shared/core/guards';
import { cn } from '@/lib/cn';
import { barSpan, linearScale } from '../drawing/coordinates';
import { Drawing } from '../drawing/drawing';
import { INK, STROKE } from '../drawing/ink';
import { Label } from '../drawing/label';
import { SLEEP_STAGE_COLOR, type StageMinutes, stackStages } from './sleep-stages';

const PAD_TOP = 6;
const LABEL_H = 12;
const BAR_MAX_W = 22;
const BAR_GAP = 6;
const SLOT = BAR_MAX_W + BAR_GAP;

export interface NightMiniBar {
  readonly label: string;
  readonly minutes: StageMinutes;
  /** The total from a watch that detects no stages: one neutral bar, not four invented ones. */
  readonly unstagedMinutes?: number | null;
  /**
   * The night that the tile is about. Marked by its label, since a tint would read as a verdict.
   */
  readonly isAnchor?: boolean;
}

export interface NightMiniChartProps {
  bars: readonly NightMiniBar[];
  meanMinutes?: number | null;
  height?: number;
  ariaLabel: string;
  className?: string;
}

/** A week of nights for a tile: no axis, and scaled as a whole. */
export function NightMiniChart(props: NightMiniChartProps) {
  const { bars, meanMinutes, height = 72, ariaLabel, className } = props;
  const nights = bars.map((bar, i) => {
    const { layers, total } = stackStages(bar.minutes);
    // Stages win over the unstaged total, which counts only when they add up to 0. Slots are 28
    // wide, so the centres lie at 14, 42, 70 and so on.
    return { ...bar, layers, total: total || (bar.unstagedMinutes ?? 0), centre: (i + 0.5) * SLOT };
  });
  // Without bars the drawing is still one slot wide, not 0.
  const width = SLOT * Math.max(1, bars.length);
  // The mean takes part, so its line stays inside even above all the bars. A missing mean is
  // filtered out, since undefined would turn the maximum into NaN, and the 1 keeps the domain from
  // being empty.
  const max = Math.max(
    1,
    ...[meanMinutes, ...nights.map(({ total }) => total)].filter(isFiniteNumber),
  );
  // The range is upside down because y grows downwards. At the default height 0 lies at 60 and the
  // maximum at 6, so 300 of 400 minutes lie at 60 - 0.75 * 54 = 19.5.
  const y = linearScale({ min: 0, max }, height - LABEL_H, PAD_TOP);

  return (
    <Drawing width={width} height={height} label={ariaLabel} className={cn('w-full', className)}>
      {nights.map(({ label, isAnchor, layers, total, centre }) => {
        // Shared by the staged and the unstaged bars, so both kinds line up: 22 of the 28 units,
        // with 3 free on either side.
        const column = { x: centre - BAR_MAX_W / 2, width: BAR_MAX_W, rx: 1.5 };
        return (
          <g key={centre}>
            {layers.map(({ stage, from, to }) => (
              <rect
                key={stage}
                data-mark={`stage-${stage}`}
                {...column}
                {...barSpan(y(from), y(to), 0)}
                fill={SLEEP_STAGE_COLOR[stage]}
              />
            ))}
            {layers.length === 0 && total > 0 && (
              <rect
                data-mark="night-unstaged"
                {...column}
                {...barSpan(y(0), y(total), 0)}
                fill={INK.muted}
                opacity={0.55}
              />
            )}
            <Label x={centre} y={height - 2} fill={isAnchor ? INK.foreground : INK.subtle}>
              {label}
            </Label>
          </g>
        );
      })}
      {isFiniteNumber(meanMinutes) && meanMinutes > 0 && (
        <line
          data-mark="night-mean"
          x1={0}
          x2={width}
          y1={y(meanMinutes)}
          y2={y(meanMinutes)}
          opacity={0.6}
          {...STROKE.mean}
        />
      )}
    </Drawing>
  );
}
