import type { ComponentPropsWithoutRef } from 'react';
import { cn } from '@/lib/cn';
import { type IconName, UIcon } from '../ui/uicon';

export interface LibraryRowProps extends ComponentPropsWithoutRef<'button'> {
  icon: IconName;
  name: string;
  current?: boolean;
}

/** A row of a library's sidebar. `children` are at its right end. */
export const LibraryRow = ({
  icon,
  name,
  current,
  className,
  children,
  ...rest
}: LibraryRowProps) => (
  <button
    type="button"
    data-template-drag-handle=""
    aria-current={current || undefined}
    {...rest}
    className={cn(
      'flex h-8 w-full min-w-0 items-center gap-2 rounded-control px-2 text-left -outline-offset-2 hover:bg-surface-2 aria-[current]:bg-surface-2 aria-[current]:font-medium',
      className,
    )}
  >
    <UIcon name={icon} size={14} className="shrink-0 text-foreground-muted" />
    <span className="min-w-0 flex-1 truncate" title={name}>
      {name}
    </span>
    {children}
  </button>
);
