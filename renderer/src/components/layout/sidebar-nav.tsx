/*
 * Provides the plain parts of a sidebar: a button row with an icon and a truncated text, and a
 * small heading. Neither keeps any state; what is current and what a click does come from the
 * caller.
 */
import type { ComponentPropsWithoutRef } from 'react';
import { cn } from '@/lib/cn';
import { type IconName, UIcon } from '../ui/uicon';

export interface SidebarNavItemProps extends ComponentPropsWithoutRef<'button'> {
  icon: IconName;
  /**
   * When false, the attribute is left out instead of being set to "false", because the
   * `aria-[current]` styles go by its presence. It is set after the caller's other attributes, as
   * is the type, so neither can be overridden by them.
   */
  current?: boolean;
}

/** A row of a sidebar that opens a page. */
export const SidebarNavItem = ({
  icon,
  current,
  className,
  children,
  ...rest
}: SidebarNavItemProps) => (
  <button
    {...rest}
    type="button"
    aria-current={current ? 'page' : undefined}
    className={cn(
      'flex h-7 w-full shrink-0 items-center gap-2 rounded-control px-2 text-left -outline-offset-2',
      'enabled:hover:bg-surface-2 disabled:opacity-50 aria-[current]:bg-surface-2 aria-[current]:font-medium',
      className,
    )}
  >
    <UIcon name={icon} size={14} className="text-foreground-muted" />
    <span className="truncate">{children}</span>
  </button>
);

/**
 * The caller's classes are joined to the heading's own and don't replace them.
 */
export const SidebarNavHeading = ({ className, ...rest }: ComponentPropsWithoutRef<'h3'>) => (
  <h3
    {...rest}
    className={cn('px-2 pt-4 pb-1 font-medium text-2xs text-foreground-subtle', className)}
  />
);
