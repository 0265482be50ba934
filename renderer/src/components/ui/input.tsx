import { type ComponentPropsWithRef, useId } from 'react';
import { cn } from '@/lib/cn';
import { FIELD_BOX, Field, type FieldTexts, fieldAttributes } from './field';

export interface InputProps extends ComponentPropsWithRef<'input'>, FieldTexts {
  /** What the number counts, at the end of the field. */
  unit?: string;
}

export function Input({ id, label, error, hint, unit, className, ...rest }: InputProps) {
  const ownId = useId();
  const fieldId = id ?? ownId;
  const input = (
    <input
      {...rest}
      {...fieldAttributes(fieldId, { error, hint })}
      className={cn(FIELD_BOX, 'h-8', unit && 'pr-10', className)}
    />
  );
  return (
    <Field id={fieldId} label={label} error={error} hint={hint}>
      {unit ? (
        <span className="relative block">
          {input}
          <span className="pointer-events-none absolute inset-y-0 right-2 flex items-center text-foreground-muted">
            {unit}
          </span>
        </span>
      ) : (
        input
      )}
    </Field>
  );
}
