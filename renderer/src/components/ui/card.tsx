import type { AnalyticsComparison } from '@shared/analytics/comparison';
import type { ReactNode } from 'react';
import { cn } from '@/lib/cn';
import { asFigure } from '@/lib/format/numbers';
import { DeltaFromComparison } from './delta';
import { type IconName, UIcon } from './uicon';

export interface CardProps {
  title: string;
  icon?: IconName;
  /** Follows the title in small type: a period or a basis. */
  note?: string;
  /** At the right end of the heading: a figure, or buttons. */
  trailing?: ReactNode;
  /** Shown beside the title when it is at least 1. */
  count?: number;
  children: ReactNode;
  className?: string;
}

/** The frame of one topic on a dashboard. */
export function Card({ title, icon, note, trailing, count = 0, children, className }: CardProps) {
  return (
    <section aria-label={title} className={cn('min-w-0', className)}>
      <header className="flex min-h-10 items-center gap-2">
        {icon && <UIcon name={icon} className="shrink-0 text-foreground-muted" />}
        <h3 title={title} className="min-w-0 truncate font-semibold">
          {title}
        </h3>
        {note && (
          <span title={note} className="min-w-0 flex-1 truncate text-2xs text-foreground-subtle">
            {note}
          </span>
        )}
        {trailing && <div className="ml-auto flex shrink-0 items-center gap-1">{trailing}</div>}
        {count > 0 && (
          <span className="figures ml-auto rounded-full bg-accent-surface px-2 text-2xs text-accent-ink">
            {asFigure(count)}
          </span>
        )}
      </header>
      {children}
    </section>
  );
}

export interface MiniProps {
  label: string;
  value: string | number;
  /** The value asks for attention. */
  warn?: boolean;
  comparison?: AnalyticsComparison;
  /** Tooltip of the whole tile. */
  hint?: string;
}

/** A small figure among others in a card. */
export function Mini({ label, value, warn = false, comparison, hint }: MiniProps) {
  return (
    <div title={hint} className="min-w-0 text-center">
      <div className="flex flex-wrap items-baseline justify-center gap-x-2">
        <span className={cn('figures font-semibold text-base', warn && 'text-warning-ink')}>
          {asFigure(value)}
        </span>
        {comparison && <DeltaFromComparison value={comparison} />}
      </div>
      <div className="text-2xs text-foreground-muted">{label}</div>
    </div>
  );
}
