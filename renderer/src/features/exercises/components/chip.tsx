/*
 * Draws small pill buttons and a wrapping row to hold them. One kind of pill shows whether
 * something is selected wholly, partly or not at all; the other stands for something that a click
 * takes away. They share a base style and keep no selection themselves: the parent passes it in
 * and handles the click.
 */
import type { ReactNode } from 'react';
import { UIcon } from '@/components/ui';
import { pressedOnce } from '@/components/ui/remove-button';
import { cn } from '@/lib/cn';
import { asFigure } from '@/lib/format/numbers';
import type { RegionSelectionState } from '../lib/map-selection';

const PILL =
  'inline-flex h-6 shrink-0 items-center gap-1 whitespace-nowrap rounded-full border px-2 text-2xs';

const LOOKS = {
  none: 'border-hairline text-foreground-muted hover:border-edge hover:text-foreground',
  partial: 'border-accent-ink text-foreground',
  all: 'border-transparent bg-accent-surface-strong font-medium text-foreground',
} as const;

interface ChipProps {
  children: ReactNode;
  onClick: () => void;
  title?: string | undefined;
}

interface ToggleChipProps extends ChipProps {
  /**
   * A boolean will do where nothing can be partly selected.
   */
  state: RegionSelectionState | boolean;
  count?: number | undefined;
  large?: boolean;
}

/**
 * `type` comes after the spread props, so the chip stays a plain button and doesn't submit a form
 * around it. A count of 0 is shown; only an undefined one is left out.
 */
export function Chip({ state: given, count, large, children, ...button }: ToggleChipProps) {
  // True becomes "all" and false falls through to "none", while "partial" stays as it is and is
  // announced as "mixed".
  const state = given === true ? 'all' : given || 'none';
  return (
    <button
      {...button}
      type="button"
      aria-pressed={state === 'partial' ? 'mixed' : state === 'all'}
      className={cn(PILL, LOOKS[state], large && 'h-7 gap-1.5 px-3 text-xs')}
    >
      {state === 'all' && <UIcon name="checkmark" size={12} />}
      {children}{' '}
      {count !== undefined && (
        <span className="figures font-normal text-2xs text-foreground-muted">
          {asFigure(count)}
        </span>
      )}
    </button>
  );
}

/**
 * The text and the cross are one button, so a click anywhere on the pill calls `onClick`.
 */
export const RemovableChip = ({ children, ...button }: ChipProps) => (
  <button
    {...button}
    ref={pressedOnce}
    type="button"
    className={cn(PILL, 'border-transparent bg-highlight hover:border-edge')}
  >
    {children}
    <UIcon name="close" size={12} />
  </button>
);

interface ChipRowProps {
  /** Shown at the left. */
  label?: string | undefined;
  className?: string;
  children: ReactNode;
}

/**
 * An empty label renders no element, so the row doesn't start with a gap.
 */
export const ChipRow = ({ label, className, children }: ChipRowProps) => (
  <div className={cn('flex flex-wrap items-center gap-1', className)}>
    {label && <span className="mr-1 text-2xs text-foreground-subtle">{label}</span>}
    {children}
  </div>
);
