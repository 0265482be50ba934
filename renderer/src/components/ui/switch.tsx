/*
 * Draws a switch in one of two ways, depending on who holds its state. With `checked` it is a
 * button that reports the wanted value and waits for the caller to pass it back. Without, it is a
 * visually hidden native checkbox inside a label, and the browser keeps the state. Both share the
 * looks of track and knob.
 */
import { cn } from '@/lib/cn';
import { useKeptFocus } from './use-kept-focus';

export interface SwitchProps {
  checked?: boolean;
  defaultChecked?: boolean;
  onCheckedChange?: (checked: boolean) => void;
  disabled?: boolean;
  'aria-label'?: string;
  'aria-labelledby'?: string;
  id?: string;
  className?: string;
}

/**
 * The `aria-checked` variants serve the button, the `has-checked` ones the label around the
 * checkbox. A change to one set must be made to the other.
 */
const TRACK = cn(
  'group relative inline-flex h-5 w-8 shrink-0 items-center rounded-full border border-edge bg-field px-[3px]',
  'aria-checked:border-accent-ink aria-checked:bg-accent-surface-strong',
  'has-checked:border-accent-ink has-checked:bg-accent-surface-strong',
);

/**
 * At a root size of 16 pixels the track is 32 wide; less borders of 1 and padding of 3 on both
 * sides, 24 remain. The knob takes 12, so it travels 12, which is `translate-x-3`. Forced colours
 * override backgrounds, so there a border of 6 from each side fills the knob.
 */
const KNOB = cn(
  'size-3 rounded-full bg-foreground-muted transition-transform duration-100 forced-colors:border-6',
  'group-aria-checked:translate-x-3 group-aria-checked:bg-accent-ink',
  'group-has-checked:translate-x-3 group-has-checked:bg-accent-ink',
);

/** On or off, at once. With `checked` the caller keeps the state, else the control does. */
export function Switch({
  checked,
  defaultChecked,
  onCheckedChange,
  disabled = false,
  className,
  ...attributes
}: SwitchProps) {
  // Stands before the branch because hooks must run in the same order on each render, though only
  // the button takes the ref.
  const buttonRef = useKeptFocus(disabled);
  // False is a state held by the caller; only undefined leads here.
  if (checked === undefined) {
    return (
      <label
        className={cn(
          TRACK,
          'has-focus-visible:outline-2 has-focus-visible:outline-offset-2',
          disabled && 'pointer-events-none opacity-50',
          className,
        )}
      >
        <input
          {...attributes}
          type="checkbox"
          // biome-ignore lint/a11y/useAriaPropsForRole: a native checkbox exposes its own state
          role="switch"
          className="sr-only"
          defaultChecked={defaultChecked}
          disabled={disabled}
          onChange={(event) => onCheckedChange?.(event.target.checked)}
        />
        <span className={KNOB} />
      </label>
    );
  }
  // A click changes nothing by itself: the knob moves once the caller renders with the new
  // `checked`.
  return (
    <button
      {...attributes}
      ref={buttonRef}
      type="button"
      role="switch"
      aria-checked={checked}
      disabled={disabled}
      onClick={() => onCheckedChange?.(!checked)}
      className={cn(
        TRACK,
        'disabled:pointer-events-none disabled:opacity-50',
        'aria-disabled:pointer-events-none aria-disabled:opacity-50',
        className,
      )}
    >
      <span className={KNOB} />
    </button>
  );
}
