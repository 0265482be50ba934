/*
 * Draws a progress bar below a line holding its label and text, with optional marks positioned
 * over the bar.
 */
import type { ReactNode } from 'react';
import { ProgressBar } from '@/components/ui/progress-bar';

export function GoalMeter({
  label,
  text,
  fraction,
  children,
}: {
  label: string;
  text: string;
  /**
   * Multiplied by 100 for the bar, so 0.25 becomes 25 percent.
   */
  fraction: number;
  /** Marks on the bar. */
  children?: ReactNode;
}) {
  return (
    <div>
      <p className="figures mb-1 flex justify-between text-2xs text-foreground-muted">
        {label}
        <span>{text}</span>
      </p>
      <div className="relative">
        <ProgressBar aria-label={label} percent={fraction * 100} />
        {children}
      </div>
    </div>
  );
}
