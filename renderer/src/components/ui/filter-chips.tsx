import type { ReactNode } from 'react';
import { cn } from '@/lib/cn';
import { type IconName, UIcon } from './uicon';

export interface FilterChipProps {
  pressed: boolean;
  onClick: () => void;
  icon?: IconName;
  children: ReactNode;
  title?: string;
}

/** Shows only what it names while it is pressed. */
export function FilterChip({ pressed, icon, children, ...rest }: FilterChipProps) {
  return (
    <button
      {...rest}
      type="button"
      aria-pressed={pressed}
      className="flex h-7 items-center gap-1.5 whitespace-nowrap rounded-full border border-transparent px-[11px] text-foreground-muted hover:text-foreground disabled:pointer-events-none disabled:opacity-50 aria-pressed:border-edge aria-pressed:bg-surface-2 aria-pressed:font-medium aria-pressed:text-foreground"
    >
      {icon && <UIcon name={icon} size={14} />}
      {children}
    </button>
  );
}

/** A line of chips; their fills hang outwards, so that the first text aligns with the edge. */
export function FilterChips({ children, className }: { children: ReactNode; className?: string }) {
  return <div className={cn('-mx-3 flex flex-wrap gap-x-0.5 gap-y-1', className)}>{children}</div>;
}
