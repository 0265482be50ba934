/*
 * Draws a full-width dashed button with a plus glyph before its label.
 */
import type { ReactNode } from 'react';
import { cn } from '@/lib/cn';
import { UIcon } from './uicon';

export interface AddRowButtonProps {
  children: ReactNode;
  /**
   * Called without the click event, so a function with an optional first parameter can be passed
   * as it is.
   */
  onClick?: () => void;
  disabled?: boolean;
  /**
   * Changes only the lettering; the height is the same for both.
   */
  size?: 'sm' | 'md';
  className?: string;
}

/** The last line of a list that grows. */
export function AddRowButton({
  children,
  onClick,
  disabled,
  size = 'sm',
  className,
}: AddRowButtonProps) {
  return (
    <button
      type="button"
      disabled={disabled}
      onClick={() => onClick?.()}
      className={cn(
        'flex h-8 w-full items-center justify-center gap-2 rounded-control border border-edge border-dashed text-foreground-muted',
        'hover:border-accent-ink hover:bg-accent-surface hover:text-foreground',
        'disabled:pointer-events-none disabled:opacity-50',
        size === 'md' ? 'font-medium text-xs' : 'text-2xs',
        className,
      )}
    >
      <UIcon name="plus" size={14} />
      {children}
    </button>
  );
}
