import type { ReactElement, ReactNode } from 'react';
import { cn } from '@/lib/cn';
import { type IconName, UIcon } from './uicon';

export interface NoticeStateProps {
  /** A glyph by name, or any content of one's own. */
  icon?: IconName | ReactElement;
  title: ReactNode;
  description?: ReactNode;
  /** The one next step, usually a button. */
  action?: ReactNode;
  className?: string;
}

/** A view that has something to say in place of its content. */
export function NoticeState({ icon, title, description, action, className }: NoticeStateProps) {
  return (
    <div
      data-empty-state
      className={cn('flex flex-col items-center px-6 py-3 text-center', className)}
    >
      {icon && (
        <div className="mb-2.5 flex text-foreground-muted">
          {typeof icon === 'string' ? <UIcon name={icon} size={24} /> : icon}
        </div>
      )}
      <h3 className="font-semibold text-sm">{title}</h3>
      {description && (
        <p className="mt-0.5 max-w-70 text-pretty text-foreground-muted">{description}</p>
      )}
      {action && <div className="mt-4">{action}</div>}
    </div>
  );
}
