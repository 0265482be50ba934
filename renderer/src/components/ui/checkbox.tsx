/*
 * Draws a checkbox as a native input without its own look, with an icon laid over it and a label
 * around both. Whether it is checked stays with the input, whose props pass through; the icon
 * appears by CSS alone, following the input's state.
 */
import { type ComponentPropsWithoutRef, type ReactNode, useEffect, useRef } from 'react';
import { cn } from '@/lib/cn';
import { UIcon } from './uicon';

export interface CheckboxProps extends Omit<ComponentPropsWithoutRef<'input'>, 'type'> {
  /** Beside the box; the whole row is pressable. */
  label?: ReactNode;
  /** Some, not all, of what it represents. */
  indeterminate?: boolean;
}

export function Checkbox({ label, indeterminate = false, className, ...rest }: CheckboxProps) {
  const ref = useRef<HTMLInputElement>(null);
  // The mixed state exists only as a property of the DOM element, with no HTML attribute for it,
  // so it is set through the ref after rendering.
  useEffect(() => {
    if (ref.current) ref.current.indeterminate = indeterminate;
  }, [indeterminate]);

  return (
    <label
      className={cn(
        'inline-flex items-center gap-2 text-foreground-muted has-disabled:pointer-events-none has-disabled:opacity-50',
        className,
      )}
    >
      <span className="relative grid size-4 shrink-0 place-items-center">
        <input
          {...rest}
          ref={ref}
          type="checkbox"
          className="peer absolute inset-0 appearance-none rounded-inner border border-edge bg-field checked:border-accent checked:bg-accent indeterminate:border-accent indeterminate:bg-accent"
        />
        <UIcon
          name={indeterminate ? 'minus' : 'checkmark'}
          size={12}
          className="pointer-events-none relative text-on-accent opacity-0 peer-checked:opacity-100 peer-indeterminate:opacity-100"
        />
      </span>
      {label}
    </label>
  );
}
