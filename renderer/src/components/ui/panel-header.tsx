/*
 * Draws the head of a panel: icon, `h2` title, an optional count with its noun, and actions at the
 * right edge. It keeps no state.
 */
import type { ReactElement, ReactNode } from 'react';
import { cn } from '@/lib/cn';
import { asFigure } from '@/lib/format/numbers';
import { type IconName, UIcon } from './uicon';

export interface PanelHeaderProps {
  title: ReactNode;
  /**
   * Zero is shown as a count; only leaving it out hides the number.
   */
  count?: number;
  /** Plural noun of what is counted. */
  countLabel?: string;
  icon?: IconName | ReactElement;
  actions?: ReactNode;
  className?: string;
}

export function PanelHeader({
  title,
  count,
  countLabel = 'items',
  icon,
  actions,
  className,
}: PanelHeaderProps) {
  // For a count of 1 a final s is dropped, so "items" becomes "item"; a noun without one stays as
  // it is.
  const counted = count === 1 ? countLabel.replace(/s$/, '') : countLabel;
  return (
    <div className={cn('flex min-h-8 flex-wrap items-center gap-x-2 gap-y-1', className)}>
      <div className="flex min-w-0 items-center gap-2">
        {typeof icon === 'string' ? <UIcon name={icon} className="shrink-0" /> : icon}
        <h2 className="min-w-0 break-words font-semibold text-base">{title}</h2>
      </div>
      {count !== undefined && (
        <span className="figures text-foreground-muted">
          {asFigure(count)} {counted}
        </span>
      )}
      {actions && (
        <div className="ml-auto flex flex-wrap items-center justify-end gap-2">{actions}</div>
      )}
    </div>
  );
}
