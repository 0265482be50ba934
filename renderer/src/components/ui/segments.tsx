/*
 * Offers a few choices side by side as radio buttons, which are hidden from view but still there
 * for the keyboard and screen readers. Each sits in a label, so a click on the segment checks it,
 * and the label takes its look from the state of its input. The caller holds the value.
 */
import { type ReactNode, useId } from 'react';
import { cn } from '@/lib/cn';

export interface SegmentsProps<Value extends string> {
  /**
   * The values serve as keys and decide what is checked, so each may occur only once.
   */
  options: readonly { value: Value; label: ReactNode }[];
  value: Value;
  onChange: (value: Value) => void;
  /**
   * Set on the fieldset, which disables the radio buttons in it.
   */
  disabled?: boolean;
  className?: string;
  /** Says what is chosen here. */
  'aria-label': string;
}

/** One of a few short choices, all in view. */
export function Segments<Value extends string>({
  options,
  value,
  onChange,
  disabled,
  className,
  'aria-label': ariaLabel,
}: SegmentsProps<Value>) {
  // Makes the radio buttons one group for the arrow keys, apart from other segments on the page.
  const name = useId();
  return (
    <fieldset
      aria-label={ariaLabel}
      disabled={disabled}
      className={cn(
        'inline-flex gap-0.5 rounded-control bg-surface-2 p-0.5 disabled:pointer-events-none disabled:opacity-50',
        className,
      )}
    >
      {options.map((option) => (
        <label
          key={option.value}
          // The segments set the height: in a column, a fieldset doesn't stretch its children.
          className={cn(
            'relative flex h-7 items-center rounded-inner border border-transparent px-[11px] text-foreground-muted hover:text-foreground',
            'has-checked:border-edge has-checked:bg-segment has-checked:font-medium has-checked:text-foreground',
            'has-focus-visible:outline-2 has-focus-visible:outline-offset-2',
          )}
        >
          <input
            type="radio"
            name={name}
            className="sr-only"
            checked={option.value === value}
            onChange={() => onChange(option.value)}
          />
          {option.label}
        </label>
      ))}
    </fieldset>
  );
}
