import type { ComponentProps } from 'react';
import { cn } from '@/lib/cn';

/** Shown instead of a chart that has nothing to draw. */
export function ChartNotice({ className, ...attributes }: ComponentProps<'p'>) {
  return (
    <p
      className={cn(
        'flex items-center justify-center py-4 text-center text-2xs text-foreground-subtle',
        className,
      )}
      {...attributes}
    />
  );
}
