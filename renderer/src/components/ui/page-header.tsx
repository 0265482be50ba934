/*
 * Draws the head of a page: an icon, a title with an optional subtitle, and actions pushed to the
 * right. It keeps no state; `variant` picks spacing and border, while `embedded` lowers the
 * heading's level and size.
 */
import type { ReactElement, ReactNode } from 'react';
import { cn } from '@/lib/cn';
import { type IconName, UIcon } from './uicon';

/**
 * The keys are also the allowed values of `variant`, so a new entry here widens the prop.
 */
const VARIANTS = {
  default: 'border-hairline border-b py-4',
  compact: 'min-h-13 shrink-0 border-hairline border-b py-2',
  flush: 'mb-4',
} as const;

export interface PageHeaderProps {
  title: ReactNode;
  subtitle?: ReactNode;
  /** A glyph by name, or any content of one's own. */
  icon?: IconName | ReactElement;
  actions?: ReactNode;
  variant?: keyof typeof VARIANTS;
  /** The page is inside another one, whose headings outrank its own. */
  embedded?: boolean;
  className?: string;
}

export function PageHeader({
  title,
  subtitle,
  icon,
  actions,
  variant = 'default',
  embedded = false,
  className,
}: PageHeaderProps) {
  // A page inside another starts at `h2`, so that the outer title remains the `h1`.
  const Title = embedded ? 'h2' : 'h1';
  // Compact puts the subtitle on the title's baseline, and it wraps below only where the width
  // runs out.
  const isCompact = variant === 'compact';
  return (
    <header
      className={cn('flex flex-wrap items-center gap-x-6 gap-y-2', VARIANTS[variant], className)}
    >
      <div className="flex min-w-0 flex-auto items-center gap-3">
        {typeof icon === 'string' ? <UIcon name={icon} size={18} className="shrink-0" /> : icon}
        <div className={cn('min-w-0', isCompact && 'flex flex-wrap items-baseline gap-x-3')}>
          <Title
            className={cn(
              'min-w-0 break-words font-semibold',
              embedded || isCompact ? 'text-base' : 'text-lg tracking-[-0.01em]',
            )}
          >
            {title}
          </Title>
          {subtitle && <p className="break-words text-foreground-muted">{subtitle}</p>}
        </div>
      </div>
      {actions && (
        <div className="ml-auto flex flex-wrap items-center justify-end gap-3">{actions}</div>
      )}
    </header>
  );
}
