import type { ReactNode } from 'react';
import { cn } from '@/lib/cn';
import { NoneYet } from './none-yet';

/** An `EmptyState` in one line of text, for a short list among others. */
export const EmptyNote = ({ children, className }: { children: ReactNode; className?: string }) => (
  <NoneYet className={cn('justify-start py-0', className)}>
    <p className={cn('text-foreground-muted', className)}>{children}</p>
  </NoneYet>
);
