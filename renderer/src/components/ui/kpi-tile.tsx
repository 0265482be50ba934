/*
 * Draws one figure as up to three stacked parts: a label with an optional icon, the value with an
 * optional change beside it, and an optional line below. It keeps no state and expects a grid
 * around it, such as `KpiRow`, to supply its rows.
 */
import type { ReactNode } from 'react';
import { cn } from '@/lib/cn';
import { asFigure } from '@/lib/format/numbers';
import { type IconName, UIcon } from './uicon';

const ICON_TONES = {
  default: 'text-foreground-muted',
  accent: 'text-accent-ink',
  success: 'text-success-ink',
  warning: 'text-warning-ink',
  danger: 'text-danger-ink',
} as const;

/**
 * Follows from the table above, so a tone added there is accepted by the props at once.
 */
export type KpiTileTone = keyof typeof ICON_TONES;

export interface KpiTileProps {
  label: string;
  value: ReactNode;
  icon?: IconName;
  /** Tooltip of the whole tile. */
  title?: string;
  sub?: ReactNode;
  /** Colours the icon only. */
  tone?: KpiTileTone;
  /** Shown right after the value: how it has changed. */
  trailing?: ReactNode;
  className?: string;
}

export function KpiTile({
  label,
  value,
  icon,
  title,
  sub,
  tone = 'default',
  trailing,
  className,
}: KpiTileProps) {
  // The tile spans three rows of the parent grid and borrows their lines, so a label that wraps in
  // one tile also moves the values of its neighbours down. It spans three even without `sub`,
  // which keeps the rows aligned.
  return (
    <div
      title={title}
      className={cn('row-span-3 grid min-w-0 grid-rows-subgrid content-start', className)}
    >
      <div className="flex gap-2 text-2xs text-foreground-muted">
        {icon && <UIcon name={icon} size={14} className={cn('mt-px shrink-0', ICON_TONES[tone])} />}
        <span className="min-w-0 break-words">{label}</span>
      </div>
      <div className="mt-0.5 flex flex-wrap items-baseline gap-x-2">
        <span className="figures font-semibold text-lg">{asFigure(value)}</span>
        {trailing}
      </div>
      {sub && <div className="text-2xs text-foreground-subtle">{sub}</div>}
    </div>
  );
}
