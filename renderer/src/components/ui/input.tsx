import { type ComponentPropsWithRef, useId } from 'react';
import { cn } from '@/lib/cn';
import { FIELD_BOX, Field, type FieldTexts, fieldAttributes } from './field';

export interface InputProps extends ComponentPropsWithRef<'input'>, FieldTexts {}

export function Input({ id, label, error, hint, className, ...rest }: InputProps) {
  const ownId = useId();
  const fieldId = id ?? ownId;
  return (
    <Field id={fieldId} label={label} error={error} hint={hint}>
      <input
        {...rest}
        {...fieldAttributes(fieldId, { error, hint })}
        className={cn(FIELD_BOX, 'h-8', className)}
      />
    </Field>
  );
}
