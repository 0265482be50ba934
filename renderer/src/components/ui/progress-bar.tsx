/*
 * Draws a thin bar filled to a percentage, with the same clamped value behind the width and the
 * number for screen readers.
 */
import { clamp } from '@shared/core/numbers';
import { cn } from '@/lib/cn';

const TONES = {
  accent: 'bg-accent',
  success: 'bg-success',
  warning: 'bg-warning',
  danger: 'bg-danger',
} as const;

export interface ProgressBarProps {
  percent: number;
  tone?: keyof typeof TONES;
  'aria-label': string;
  className?: string;
}

export function ProgressBar({ percent, tone = 'accent', className, ...rest }: ProgressBarProps) {
  // 120 fills the bar as 100 does, and -5 leaves it empty. Only the announced value is rounded.
  const filled = clamp(percent, 0, 100);
  return (
    <div
      {...rest}
      role="progressbar"
      aria-valuenow={Math.round(filled)}
      className={cn('h-1 w-full overflow-hidden rounded-full bg-hairline', className)}
    >
      <div
        className={cn('h-full rounded-full transition-[width] duration-300', TONES[tone])}
        style={{ width: `${filled}%` }}
      />
    </div>
  );
}
