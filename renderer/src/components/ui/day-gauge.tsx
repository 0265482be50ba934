/*
 * Draws a ring filled by the share of a daily target that was reached, with the amount left or
 * exceeded in its middle and the value and target below. The input is first reduced to usable
 * numbers or null, and the texts and colours all derive from that result. Rounding is up to the
 * caller's `format`, which also has a say in whether the target counts as exceeded.
 */
import { clamp } from '@shared/core/numbers';
import { useMemo } from 'react';
import { cn } from '@/lib/cn';
import { NO_VALUE } from '@/lib/format/numbers';
import { Ring } from './ring';

/**
 * At the default size of 88 the radius is 42 and the stroke 4, so the outer edge is at 42 + 2 =
 * 44, exactly the border of the box. Changing one ratio alone leaves a gap or cuts the stroke off.
 */
const STROKE_RATIO = 4 / 88;
const RADIUS_RATIO = 42 / 88;
const NUMBER_RATIO = 0.25;

/**
 * All lengths scale with `size`; `lap` is the circumference, about 264 for a radius of 42.
 */
function ringOf(size: number) {
  const radius = size * RADIUS_RATIO;
  return { size, box: size, radius, width: size * STROKE_RATIO, lap: 2 * Math.PI * radius };
}

interface Day {
  value: number | null;
  target: number | null;
}

/** A day as the gauge reads it; a target of 0 means no target. */
function readDay({ value, target }: Day) {
  // NaN and infinite values count as not logged, while 0 remains a real amount.
  const amount = Number.isFinite(value) ? value : null;
  const goal = target !== null && Number.isFinite(target) && target > 0 ? target : null;
  // 1500 of 2000 gives a fraction of 0.75 and 500 left; 2500 gives a full ring, clamped to 1, and
  // -500 left.
  const both = amount !== null && goal !== null;
  return {
    amount,
    goal,
    fraction: both ? clamp(amount / goal, 0, 1) : 0,
    /** Below 0 when the target was exceeded. */
    left: both ? goal - amount : null,
  };
}

export interface DayGaugeProps {
  /** Null when nothing was logged. */
  value: number | null;
  /** Null when no plan covers the day. */
  target: number | null;
  unit?: string;
  caption?: string;
  remainingLabel: string;
  overLabel: string;
  noTargetLabel: string;
  format: (value: number) => string;
  /** Pixels. */
  size?: number;
  /** Its accessible name. */
  label?: string;
  className?: string;
}

/** A day's value against its target, as clients see it on their phones. */
export function DayGauge({
  value,
  target,
  unit,
  caption,
  remainingLabel,
  overLabel,
  noTargetLabel,
  format,
  size = 88,
  label,
  className,
}: DayGaugeProps) {
  const ring = useMemo(() => ringOf(size), [size]);
  const { amount, goal, fraction, left } = readDay({ value, target });
  // Null without a value or a target; the middle then shows the plain value, or the sign for none.
  const gap = left === null ? null : format(Math.abs(left));
  // Compared as formatted text: if `format` rounds to whole numbers, 2000.3 of 2000 has a gap of
  // "0" and is not shown as over, which avoids a red "+0".
  const isOver = left !== null && left < 0 && gap !== format(0);

  const tone = isOver ? 'text-danger-ink' : goal ? 'text-accent-ink' : 'text-foreground-subtle';
  const numberTone = isOver ? 'text-danger-ink' : 'text-foreground';
  const shownValue = amount === null ? NO_VALUE : format(amount);
  const shownTarget = goal === null ? '' : ` / ${format(goal)}`;
  const shownUnit = unit ? ` ${unit}` : '';

  return (
    <div className={cn('flex min-w-0 flex-col items-center text-center', className)}>
      <div
        role="img"
        aria-label={label ?? caption ?? `${shownValue}${shownTarget}${shownUnit}`}
        className="relative shrink-0"
        style={{ width: size, height: size }}
      >
        <Ring
          {...ring}
          fraction={fraction > 0 ? fraction : null}
          trackClass={cn(tone, 'opacity-12')}
          tone={tone}
        />
        <div className="absolute inset-0 flex flex-col items-center justify-center">
          <span
            className={cn('figures font-semibold leading-[1.1]', numberTone)}
            style={{ fontSize: `max(${size * NUMBER_RATIO}px, var(--text-2xs))` }}
          >
            {isOver && '+'}
            {gap ?? shownValue}
          </span>
          <span
            className={cn(
              'flex max-w-4/5 justify-center text-2xs uppercase tracking-[0.06em]',
              isOver ? 'text-danger-ink' : 'text-foreground-subtle',
            )}
          >
            {goal === null ? noTargetLabel : isOver ? overLabel : remainingLabel}
          </span>
        </div>
      </div>
      <p className="figures mt-2 text-foreground-muted">
        <span className={cn('font-medium', numberTone)}>{shownValue}</span>
        {shownTarget}
        {shownUnit}
      </p>
      {caption && (
        <p title={caption} className="max-w-full truncate text-2xs text-foreground-subtle">
          {caption}
        </p>
      )}
    </div>
  );
}
