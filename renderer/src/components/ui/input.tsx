import { DATE_LOCALE } from '@shared/format-date';
import { type ComponentPropsWithRef, useId } from 'react';
import { cn } from '@/lib/cn';
import { FIELD_BOX, Field, type FieldTexts, fieldAttributes } from './field';

export interface InputProps extends ComponentPropsWithRef<'input'>, FieldTexts {
  /** What the number counts, at the end of the field. */
  unit?: string;
}

/**
 * What is typed is written like what is shown: 82,5 and 21.12.2026. A number field that takes the
 * comma for an English one reads 825.
 */
const NOTATED = new Set(['number', 'date', 'datetime-local', 'month', 'time', 'week']);

export function Input({ id, label, error, hint, unit, className, ...rest }: InputProps) {
  const ownId = useId();
  const fieldId = id ?? ownId;
  const input = (
    <input
      lang={NOTATED.has(rest.type ?? 'text') ? DATE_LOCALE : undefined}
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
