import type { ReactNode } from 'react';
import { cn } from '@/lib/cn';

const VARIANTS = {
  default: 'bg-surface-2 text-foreground-muted',
  secondary: 'border border-hairline px-[7px] text-foreground-muted',
  success: 'bg-success-surface text-success-ink',
  warning: 'bg-warning-surface text-warning-ink',
  danger: 'bg-danger-surface text-danger-ink',
  info: 'bg-info-surface text-info-ink',
  accent: 'bg-accent-surface-strong text-foreground',
  muted: 'px-0 text-foreground-subtle',
} as const;

const SIZES = {
  sm: 'h-5 gap-1 px-2 text-2xs',
  md: 'h-6 gap-1 px-2 text-xs',
} as const;

export type BadgeVariant = keyof typeof VARIANTS;

export interface BadgeProps {
  children: ReactNode;
  variant?: BadgeVariant;
  size?: keyof typeof SIZES;
  className?: string;
}

/** A short label in a pill: what something is, or the state it is in. */
export function Badge({ children, variant = 'default', size = 'sm', className }: BadgeProps) {
  return (
    <span
      className={cn(
        'inline-flex shrink-0 items-center whitespace-nowrap rounded-full font-medium',
        SIZES[size],
        VARIANTS[variant],
        className,
      )}
    >
      {children}
    </span>
  );
}

/** For a text of any length, such as a name: it ends in an ellipsis rather than widen its row. */
export function CutBadge({
  text,
  className,
  ...props
}: Omit<BadgeProps, 'children'> & { text: string }) {
  return (
    <Badge className={cn('max-w-full', className)} {...props}>
      <span title={text} className="truncate">
        {text}
      </span>
    </Badge>
  );
}
