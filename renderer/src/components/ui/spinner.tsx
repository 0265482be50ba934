/*
 * Draws a turning ring that screen readers announce as a status, named by `label` or else by the
 * translated text for loading.
 */
import { useTranslation } from 'react-i18next';
import { cn } from '@/lib/cn';

const SIZES = {
  sm: 'size-[1rem]',
  md: 'size-[1.25rem]',
  lg: 'size-[1.75rem] border-3',
} as const;

export interface SpinnerProps {
  size?: keyof typeof SIZES;
  /** Its accessible name. */
  label?: string;
  className?: string;
}

/**
 * Only a missing label gets the fallback; an empty string is passed on as it is.
 */
export function Spinner({ size = 'md', label, className }: SpinnerProps) {
  const { t } = useTranslation();
  return (
    <span
      role="status"
      aria-label={label ?? t('common.loading')}
      className={cn(
        'inline-block shrink-0 animate-spin rounded-full border-2 border-current/30 border-t-current text-accent-ink',
        SIZES[size],
        className,
      )}
    />
  );
}
