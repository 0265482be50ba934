import type { ReactNode } from 'react';
import { PageHeader, type PageHeaderProps } from '@/components/ui/page-header';
import { cn } from '@/lib/cn';

export interface PageFrameProps extends Omit<PageHeaderProps, 'variant'> {
  /** Lays out the content, which is a column inside the page's inset. */
  className?: string;
  children: ReactNode;
}

/** A page that scrolls as a whole: its header across the full width, then its content. */
export const PageFrame = ({ className, children, ...header }: PageFrameProps) => (
  <>
    <PageHeader {...header} variant="compact" className="px-6" />
    <div className={cn('flex flex-col gap-4 px-6 pt-4 pb-6', className)}>{children}</div>
  </>
);
