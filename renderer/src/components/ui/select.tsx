/*
 * Wraps a select control in a field with its label, error and hint. One id ties them together: the
 * caller's if there is one, else one generated by React. Texts go to the field, everything else to
 * the control.
 */
import { useId } from 'react';
import { cn } from '@/lib/cn';
import { Field, type FieldTexts, fieldAttributes } from './field';
import { SelectControl, type SelectControlProps } from './select-control';

export type { SelectInputEvent, SelectOption } from './select-control';

const DENSITIES = { comfortable: 'h-8', compact: 'h-7 text-2xs' } as const;

export interface SelectProps extends SelectControlProps, FieldTexts {
  density?: keyof typeof DENSITIES;
}

/** A choice among a few; registers with a form library like a native select. */
export function Select({
  id,
  label,
  error,
  hint,
  density = 'comfortable',
  className,
  ...rest
}: SelectProps) {
  // Called even when `id` is given, since hooks must run on each render.
  const ownId = useId();
  const fieldId = id ?? ownId;
  // The field's attributes come after `rest`, so they win over props of the same name.
  return (
    <Field id={fieldId} label={label} error={error} hint={hint}>
      <SelectControl
        {...rest}
        {...fieldAttributes(fieldId, { error, hint })}
        className={cn(DENSITIES[density], className)}
      />
    </Field>
  );
}
