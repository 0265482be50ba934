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
      className={cn(FIELD_BOX, 'h-8', unit && 'peer pr-10', className)}
    />
  );
  return (
    <Field id={fieldId} label={label} error={error} hint={hint}>
      {unit ? (
        // On one line of text with the number, over the room that the field keeps free.
        <span className="flex items-baseline">
          {input}
          <span className="pointer-events-none -ml-10 flex w-10 shrink-0 justify-end whitespace-nowrap pr-[9px] text-foreground-muted peer-disabled:opacity-50">
            {unit}
          </span>
        </span>
      ) : (
        input
      )}
    </Field>
  );
}
