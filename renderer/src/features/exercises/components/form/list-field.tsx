import { type FieldPathByValue, useController } from 'react-hook-form';
import { Input, Textarea } from '@/components/ui';
import type { ExerciseFormData } from '../../lib/exercise-form';

interface ListFieldProps {
  name: FieldPathByValue<ExerciseFormData, string[]>;
  separator: ',' | '\n';
  label: string;
  hint: string;
}

/** A list typed as one text. Blank entries stay while typing; the schema drops them. */
export function ListField({ name, separator, ...texts }: ListFieldProps) {
  const { field, fieldState } = useController<ExerciseFormData, typeof name>({ name });
  const props = {
    ...texts,
    ...field,
    value: field.value.join(separator),
    error: fieldState.error?.message,
    onChange: ({ target }: { target: { value: string } }) =>
      field.onChange(target.value === '' ? [] : target.value.split(separator)),
  };
  return separator === ',' ? <Input {...props} /> : <Textarea rows={2} {...props} />;
}
