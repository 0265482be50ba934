import { clamp } from '@shared/core/numbers';
import type { ReactNode } from 'react';
import { cn } from '@/lib/cn';
import { NO_VALUE } from '@/lib/format/numbers';
import { Ring } from './ring';

/** A lap is 99.9 units long, so that a dash's length reads as a percentage. */
const RING = { box: 36, radius: 15.9, width: 3, lap: 99.9 };

/** The colour of an adherence, for texts and what is drawn in their colour. */
export function adherenceTone(pct: number | null): string {
  if (pct === null) return 'text-foreground-subtle';
  if (pct >= 80) return 'text-success-ink';
  return pct >= 50 ? 'text-warning-ink' : 'text-danger-ink';
}

export interface PercentGaugeProps {
  /** Null when nothing was scheduled: that is not 0 %. */
  pct: number | null;
  label: string;
  /** The numbers behind it: done of scheduled. */
  detail?: string;
  /** Replaces `detail` when there is no percentage. */
  emptyDetail?: string;
  /** Pixels. */
  size?: number;
  className?: string;
  children?: ReactNode;
}

/** An adherence as a ring; only for measures where more is better. */
export function PercentGauge({
  pct,
  label,
  detail,
  emptyDetail,
  size = 48,
  className,
  children,
}: PercentGaugeProps) {
  const tone = adherenceTone(pct);
  const line = pct === null ? emptyDetail : detail;
  return (
    <div className={cn('flex min-w-0 flex-col items-center text-center', className)}>
      <div
        role="img"
        aria-label={`${label}: ${pct === null ? (emptyDetail ?? NO_VALUE) : `${pct}%`}`}
        className="relative shrink-0"
        style={{ width: size, height: size }}
      >
        <Ring
          {...RING}
          size={size}
          fraction={pct === null ? null : clamp(pct, 0, 100) / 100}
          trackClass="text-hairline"
          tone={tone}
        />
        <span
          className={cn(
            'figures absolute inset-0 flex items-center justify-center font-semibold text-2xs',
            tone,
          )}
        >
          {pct === null ? NO_VALUE : `${pct}%`}
        </span>
      </div>
      <span title={label} className="mt-2 max-w-full truncate font-medium">
        {label}
      </span>
      {line && (
        <span title={line} className="figures max-w-full truncate text-2xs text-foreground-muted">
          {line}
        </span>
      )}
      {children}
    </div>
  );
}
