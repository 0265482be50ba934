import type { ComponentPropsWithoutRef } from 'react';
import { cn } from '@/lib/cn';

interface ToggleChipProps extends ComponentPropsWithoutRef<'button'> {
  selected: boolean;
}

/** One of several days, months or presets that can be chosen. */
export function ToggleChip({ selected, className, ...rest }: ToggleChipProps) {
  return (
    <button
      {...rest}
      type="button"
      aria-pressed={selected}
      // Otherwise Enter, meant to save, would take the clicked day off again.
      onPointerUp={({ currentTarget }) => currentTarget.blur()}
      className={cn(
        'h-7 rounded-control border border-hairline px-2.5 text-foreground-muted',
        'hover:border-edge hover:text-foreground',
        'aria-pressed:border-accent-ink aria-pressed:bg-accent-surface aria-pressed:font-medium aria-pressed:text-foreground',
        className,
      )}
    />
  );
}
