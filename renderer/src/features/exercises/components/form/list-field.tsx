import { Input, Textarea } from '@/components/ui';

interface ListFieldProps {
  value: string[];
  separator: ',' | '\n';
  label: string;
  hint: string;
  error: string | undefined;
  onChange: (list: string[]) => void;
}

/** A list typed as one text. Blank entries stay while typing; the schema drops them. */
export function ListField({ value, separator, onChange, ...texts }: ListFieldProps) {
  const props = {
    ...texts,
    value: value.join(separator),
    onChange: ({ target }: { target: { value: string } }) =>
      onChange(target.value === '' ? [] : target.value.split(separator)),
  };
  return separator === ',' ? <Input {...props} /> : <Textarea rows={2} {...props} />;
}
