import { useTranslation } from 'react-i18next';
import { cn } from '@/lib/cn';
import { friendlyError } from '@/lib/friendly-error';
import { Button } from './button';
import { NoticeState } from './notice-state';
import { UIcon } from './uicon';

export interface ErrorStateProps {
  /** The failure as it was thrown or returned; its own text never reaches the screen. */
  error?: unknown;
  title?: string;
  /** Replaces the message derived from the failure. */
  message?: string;
  onRetry?: () => void;
  retryLabel?: string;
  retryDisabled?: boolean;
  /** `compact` is one row above content that stays on screen. */
  variant?: 'default' | 'compact';
  className?: string;
}

/** The one view of what could not be loaded. */
export function ErrorState({
  error,
  title,
  message,
  onRetry,
  retryLabel,
  retryDisabled,
  variant = 'default',
  className,
}: ErrorStateProps) {
  const { t } = useTranslation();
  const sentence = message || friendlyError(error);
  const retry = onRetry && (
    <Button
      type="button"
      variant="secondary"
      size="sm"
      onClick={() => onRetry()}
      disabled={retryDisabled}
    >
      {retryLabel ?? t('common.retry')}
    </Button>
  );

  if (variant === 'default') {
    return (
      <NoticeState
        icon="alert-triangle"
        title={title ?? t('error.somethingWentWrong')}
        description={sentence}
        action={retry}
        className={className}
      />
    );
  }
  return (
    <div
      role="alert"
      className={cn(
        'flex min-h-11 flex-wrap items-center justify-end gap-2 rounded-control bg-danger-surface px-3 py-2',
        className,
      )}
    >
      {/* In a narrow column the button moves below the text. */}
      <div className="flex min-w-0 flex-[1_1_13rem] items-center gap-2">
        <UIcon name="alert-triangle" className="shrink-0 text-danger-ink" />
        <div className="min-w-0 wrap-anywhere">
          {title && title.trim() !== sentence.trim() && <p className="font-medium">{title}</p>}
          <p>{sentence}</p>
        </div>
      </div>
      {retry}
    </div>
  );
}
