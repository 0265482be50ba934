/*
 * Draws the app's button, with colours chosen by variant and dimensions by size. Loading and
 * `disabled` merge into one off state, which sets the native attribute and is also handed to
 * `useKeptFocus` along with the caller's ref.
 */
import type { ComponentPropsWithRef } from 'react';
import { cn } from '@/lib/cn';
import { useKeptFocus } from './use-kept-focus';

const OUTLINED =
  'border-accent-ink text-accent-ink hover:bg-accent-surface active:bg-accent-surface-strong active:text-foreground';
const FILLED =
  'border-hairline bg-surface-2 text-foreground hover:border-edge hover:bg-surface-3 active:border-pressed active:bg-pressed';

/**
 * Four names share two looks. `default` is not what a button gets when no variant is given; that
 * is `primary`.
 */
const VARIANTS = {
  primary: OUTLINED,
  accent: OUTLINED,
  secondary: FILLED,
  default: FILLED,
  ghost:
    'border-transparent text-foreground-muted hover:bg-surface-2 hover:text-foreground active:bg-pressed',
  danger:
    'border-transparent bg-danger text-on-danger hover:bg-danger-hover active:scale-98 active:bg-danger-pressed',
} as const;

/**
 * `icon` is a square as tall as `md`, so the two line up in a row.
 */
const SIZES = {
  sm: 'h-7 gap-1.5 px-2 text-xs',
  md: 'h-8 gap-2 px-3 text-xs',
  lg: 'h-10 gap-2.5 px-4 text-sm',
  icon: 'size-8 text-xs',
} as const;

export type ButtonVariant = keyof typeof VARIANTS;
export type ButtonSize = keyof typeof SIZES;

export interface ButtonProps extends ComponentPropsWithRef<'button'> {
  variant?: ButtonVariant;
  size?: ButtonSize;
  /** Busy: not pressable, with a spinner before the label. */
  loading?: boolean;
}

export function Button({
  variant = 'primary',
  size = 'md',
  loading = false,
  disabled,
  className,
  children,
  ref,
  ...rest
}: ButtonProps) {
  // Loading turns the button off even when the caller passes `disabled={false}`, so it can't be
  // pressed again meanwhile.
  const isOff = Boolean(disabled) || loading;
  // The caller's props are spread first so that those set here win: an `aria-busy` from outside,
  // for one, gives way to `loading`.
  return (
    <button
      {...rest}
      ref={useKeptFocus(isOff, ref)}
      disabled={isOff}
      aria-busy={loading || undefined}
      className={cn(
        'relative inline-flex shrink-0 items-center justify-center whitespace-nowrap rounded-control border font-medium',
        'disabled:pointer-events-none disabled:opacity-50',
        'aria-disabled:pointer-events-none aria-disabled:opacity-50',
        VARIANTS[variant],
        SIZES[size],
        className,
      )}
    >
      {loading && (
        <span
          aria-hidden
          className="size-3.5 animate-spin rounded-full border-2 border-current/30 border-t-current"
        />
      )}
      {/* A single glyph makes room for the spinner, but still names the button. */}
      {loading && size === 'icon' ? <span className="sr-only">{children}</span> : children}
    </button>
  );
}
