/*
 * A text area in a field with label, error and hint, and with a character counter in the corner
 * when `maxLength` is given.
 */
import { type ComponentPropsWithRef, useId } from 'react';
import { cn } from '@/lib/cn';
import { reveal } from '@/lib/input/reveal';
import { FIELD_BOX, Field, type FieldTexts, fieldAttributes } from './field';

export interface TextareaProps extends ComponentPropsWithRef<'textarea'>, FieldTexts {}

export function Textarea({ id, label, hint, className, ...others }: TextareaProps) {
  // `error` is taken out in a second step so that `others` still shows whether the caller passed
  // it at all, even as undefined; `canFail` depends on that.
  const { error, ...rest } = others;
  const ownId = useId();
  const fieldId = id ?? ownId;
  const { value, maxLength } = rest;
  // Any value but a string counts as 0.
  const length = typeof value === 'string' ? value.length : 0;
  const counter = maxLength !== undefined && (
    <span className={cn('figures', length > maxLength && 'text-danger-ink')}>
      {length}/{maxLength}
    </span>
  );
  // Tab moves the focus on key down, so its key up arrives in the field just entered. An `onKeyUp`
  // from the caller replaces this handler, as `rest` follows it.
  return (
    <Field
      id={fieldId}
      label={label}
      error={error}
      hint={hint}
      corner={counter}
      canFail={'error' in others}
    >
      <textarea
        // The browser brings only the caret into view: the rest could stay under a form's buttons.
        onKeyUp={({ key, currentTarget }) => key === 'Tab' && reveal(currentTarget)}
        {...rest}
        {...fieldAttributes(fieldId, { error, hint })}
        className={cn(FIELD_BOX, 'block min-h-20 resize-y py-1.5', className)}
      />
    </Field>
  );
}
