import type { ComponentPropsWithRef } from 'react';
import { cn } from '@/lib/cn';

/** Reads as plain text until it is touched, and grows with what it holds. */
export const NoteField = ({ className, ...rest }: ComponentPropsWithRef<'textarea'>) => (
  <textarea
    rows={1}
    {...rest}
    className={cn(
      'field-sizing-content min-h-6 w-full min-w-0 resize-none rounded-control border border-transparent px-2 py-px text-foreground-muted text-xs',
      'placeholder:text-foreground-subtle hover:border-edge focus:border-edge focus:bg-field focus:text-foreground',
      className,
    )}
  />
);
