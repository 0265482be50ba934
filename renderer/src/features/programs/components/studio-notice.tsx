/*
 * Draws a one-line warning with an optional slot for actions, announced politely by screen readers
 * through its status role.
 */
import type { ReactNode } from 'react';
import { UIcon } from '@/components/ui';

export const StudioNotice = ({ text, children }: { text: string; children?: ReactNode }) => (
  <div
    role="status"
    className="flex items-center gap-2 rounded-control bg-warning-surface py-1 pr-1 pl-3"
  >
    <UIcon name="alert-triangle" className="shrink-0 text-warning-ink" />
    <p className="flex-1">{text}</p>
    {children}
  </div>
);
