import { useTranslation } from 'react-i18next';
import { cn } from '@/lib/cn';
import { type IconName, UIcon } from './uicon';

export interface LoadingStateProps {
  message?: string;
  /** Makes it the view of a whole page, under this glyph. */
  icon?: IconName;
  className?: string;
}

/** Shown in place of a view while it loads: most do before anybody could notice. */
export function LoadingState({ message, icon, className }: LoadingStateProps) {
  const { t } = useTranslation();
  return (
    <div
      role="status"
      data-loading
      className={cn(
        'flex items-center justify-center gap-2 text-foreground-muted',
        'transition-opacity delay-200 starting:opacity-0',
        icon ? 'h-full flex-col gap-3' : 'py-6',
        className,
      )}
    >
      {icon ? (
        <UIcon name={icon} size={40} className="animate-pulse text-accent-ink" />
      ) : (
        <UIcon name="spinner" size={20} className="animate-spin" />
      )}
      {message ?? t('common.loading')}
    </div>
  );
}
