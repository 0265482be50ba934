import type { ReactNode } from 'react';
import { UIcon } from '../ui/uicon';

interface LibraryNoticeProps {
  role: 'status' | 'alert';
  action: ReactNode;
  children: string;
}

export const LibraryNotice = ({ role, action, children }: LibraryNoticeProps) => (
  <div className="flex items-start gap-2 py-1 text-2xs text-foreground-muted">
    <UIcon name="alert-triangle" size={14} className="mt-[5px] shrink-0 text-warning-ink" />
    <p role={role} className="min-w-0 flex-1 py-1">
      {children}
    </p>
    {action}
  </div>
);
