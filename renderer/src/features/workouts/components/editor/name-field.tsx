import { useState } from 'react';
import { Input, type InputProps } from '@/components/ui/input';

interface NameFieldProps extends Omit<InputProps, 'value' | 'onChange'> {
  name: string;
  onRename: (name: string) => void;
}

/** Renames with every keystroke. A field that is left blank gets back the name it had on entering. */
export function NameField({ name, onRename, ...rest }: NameFieldProps) {
  const [typing, setTyping] = useState<{ text: string; before: string } | null>(null);
  return (
    <Input
      {...rest}
      value={typing?.text ?? name}
      onChange={({ target: { value } }) => {
        const before = typing?.before ?? name;
        setTyping({ text: value, before });
        onRename(value.trim() || before);
      }}
      onBlur={() => setTyping(null)}
    />
  );
}
