import { clamp } from '@shared/core/numbers';
import { NUTRITION_TARGET_BAND, nutritionBandSide } from '@shared/nutrition/nutrition-band';
import { cn } from '@/lib/cn';
import { formatPercent, NO_VALUE } from '@/lib/format';
import { UIcon } from './uicon';

/** The track ends beyond the target, so that the band reads as a zone and overshoots show. */
const AXIS_HEADROOM = 1.5;
const NARROWEST_ZONE = 1.5;

const CARETS = { over: 'caret-up', under: 'caret-down' } as const;

/** Where the parts of the track are, in percent of its width. */
function trackOf(target: number, band: number) {
  const at = (amount: number) => clamp((amount / (AXIS_HEADROOM * target)) * 100, 0, 100);
  const zoneStart = at(target * (1 - band));
  const zoneWidth = Math.max(NARROWEST_ZONE, at(target * (1 + band)) - zoneStart);
  return { at, zoneStart, zoneWidth, notch: at(target) };
}

export interface BandBarProps {
  label: string;
  /** Null when nothing was logged. */
  value: number | null;
  /** Null when no plan covers the day. */
  target: number | null;
  /** Follows the numbers without a space. */
  unit: string;
  format: (value: number) => string;
  /** The tolerance, as a fraction of the target. */
  band?: number;
  /** What the zone around the target means. */
  bandLabel: string;
  className?: string;
}

/**
 * A nutrient against its target. Only being on target has a colour: over and under are not grades.
 */
export function BandBar({
  label,
  value,
  target,
  unit,
  format,
  band = NUTRITION_TARGET_BAND,
  bandLabel,
  className,
}: BandBarProps) {
  const amount = Number.isFinite(value) ? value : null;
  const goal = target !== null && Number.isFinite(target) && target > 0 ? target : null;
  const side = nutritionBandSide(amount, goal, band);
  const percent = amount !== null && goal !== null ? formatPercent((amount / goal) * 100) : null;
  const track = goal === null ? null : trackOf(goal, band);
  const isWithin = side === 'within';

  return (
    // The columns' widths make bars line up when stacked.
    <div
      className={cn('flex h-7 items-center gap-x-[min(12px,3%)] text-foreground-muted', className)}
    >
      <span title={label} className="min-w-[min(96px,30%)] max-w-[30%] shrink-0 truncate">
        {label}
      </span>
      <div
        role="img"
        aria-label={`${label}: ${percent ?? NO_VALUE}`}
        className="relative h-2 min-w-0 flex-1 overflow-hidden rounded-full bg-hairline"
      >
        {track && amount !== null && (
          <div
            className={cn(
              'absolute inset-y-0 left-0',
              isWithin
                ? 'bg-success'
                : 'bg-[color-mix(in_srgb,var(--color-foreground-muted)_55%,var(--color-surface-1))]',
            )}
            style={{ width: `${track.at(amount)}%` }}
          />
        )}
        {/* Above the fill: the target stays in sight on a full bar. */}
        {track && (
          <>
            <div
              title={bandLabel}
              className="absolute inset-y-0 border-success/40 border-x bg-success/25"
              style={{ left: `${track.zoneStart}%`, width: `${track.zoneWidth}%` }}
            />
            <div
              className="absolute inset-y-0 w-px bg-foreground-muted/70"
              style={{ left: `${track.notch}%` }}
            />
          </>
        )}
      </div>
      <span className="figures min-w-[min(112px,26%)] shrink-0 whitespace-nowrap text-right">
        <span className={isWithin ? 'font-medium text-success-ink' : 'text-foreground'}>
          {amount === null ? NO_VALUE : format(amount)}
        </span>
        {goal !== null && ` / ${format(goal)}`}
        {(amount ?? goal) !== null && unit}
      </span>
      <span className="figures flex min-w-[min(52px,15%)] shrink-0 items-center justify-end gap-1">
        {percent && side && side !== 'within' && (
          <UIcon name={CARETS[side]} size={13} className="-mx-0.75" />
        )}
        {percent ?? NO_VALUE}
      </span>
    </div>
  );
}
