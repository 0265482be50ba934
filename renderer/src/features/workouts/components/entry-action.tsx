import type { ReactNode } from 'react';
import { Button, type ButtonProps } from '@/components/ui/button';
import { type IconName, UIcon } from '@/components/ui/uicon';
import { cn } from '@/lib/cn';

/** A small action in the line under a set table. */
export const EntryAction = ({
  icon,
  children,
  className,
  ...rest
}: ButtonProps & { icon: IconName }) => (
  <Button
    type="button"
    variant="ghost"
    size="sm"
    {...rest}
    className={cn('h-6 gap-1 text-2xs aria-expanded:text-foreground', className)}
  >
    <UIcon name={icon} size={12} />
    {children}
  </Button>
);

interface EntrySectionProps {
  title: string;
  /** The full name, which distinguishes one entry's section from another's. */
  label?: string;
  tooltip?: string;
  badge?: ReactNode;
  open: boolean;
  onToggle: (open: boolean) => void;
  children: ReactNode;
}

/** Its toggle is in that wrapping line; its content opens below all the toggles. */
export const EntrySection = ({
  title,
  label,
  tooltip,
  badge,
  open,
  onToggle,
  children,
}: EntrySectionProps) => (
  <>
    <EntryAction
      icon={open ? 'chevron-down' : 'chevron-right'}
      aria-expanded={open}
      aria-label={label}
      title={tooltip}
      onClick={() => onToggle(!open)}
    >
      {title}
      {badge}
    </EntryAction>
    {open && (
      <section
        aria-label={label ?? title}
        className="order-last flex min-w-0 basis-full flex-col gap-2 py-2 pl-2"
      >
        {children}
      </section>
    )}
  </>
);
