/*
 * Picks the control that fits a custom field's type: a switch, a select or a plain input. Values
 * go in and out as text, and picked types report through `onPick` at once, while typed ones use
 * the handlers in `input`.
 */
import type { ChangeEvent, FocusEvent } from 'react';
import { Input, Select, Switch } from '@/components/ui';
import { NO_VALUE } from '@/lib/format';
import type { FieldError } from '@/lib/overtaken-text';
import type { CustomFieldItem } from '../lib/custom-fields';

interface CustomFieldInputProps {
  definition: CustomFieldItem;
  /** For the types that are typed. */
  input: {
    /**
     * For a boolean, "true" is on and anything else is off, including the empty text of a field
     * without a value.
     */
    value: string;
    error?: FieldError;
    onChange: (event: ChangeEvent<HTMLInputElement>) => void;
    onBlur?: (event: FocusEvent<HTMLInputElement>) => void;
  };
  /** For the types that are picked. */
  onPick: (text: string) => void;
}

export function CustomFieldInput({ definition, input, onPick }: CustomFieldInputProps) {
  const { description, fieldType, options } = definition;
  const name = definition.isRequired ? `${definition.name} *` : definition.name;
  const texts = { label: name, hint: description || undefined };
  if (fieldType === 'boolean') {
    return (
      <div className="flex min-h-8 items-center justify-between gap-3" title={description}>
        {name}
        <Switch
          aria-label={name}
          checked={input.value === 'true'}
          onCheckedChange={(checked) => onPick(String(checked))}
        />
      </div>
    );
  }
  if (fieldType === 'select') {
    // A stored choice stays visible after it was removed from the definition.
    const choices = new Set(['', ...options, input.value]);
    return (
      <Select
        {...texts}
        value={input.value}
        options={[...choices].map((value) => ({ value, label: value || NO_VALUE }))}
        onChange={({ target }) => onPick(target.value)}
      />
    );
  }
  // The types left here serve directly as the input's `type`. A number needs `step` "any", as the
  // browser's default step of 1 would mark 1.5 as invalid.
  return (
    <Input
      {...texts}
      {...input}
      type={fieldType}
      {...(fieldType === 'number' && { step: 'any' })}
    />
  );
}
