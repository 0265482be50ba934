import type { ReactNode } from 'react';
import { cn } from '@/lib/cn';

/**
 * `KpiTile`s side by side. They share the row's lines, so that the values of neighbours stay level
 * when only one of the labels needs a second line.
 */
export const KpiRow = ({ className, children }: { className?: string; children: ReactNode }) => (
  <div
    className={cn(
      '-mb-5 grid grid-cols-[repeat(auto-fit,minmax(120px,1fr))] gap-x-7 *:pb-5',
      className,
    )}
  >
    {children}
  </div>
);
