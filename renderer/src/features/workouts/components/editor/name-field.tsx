import { Input, type InputProps } from '@/components/ui/input';
import { useTypedText } from '@/hooks/use-typed-text';

interface NameFieldProps extends Omit<InputProps, 'value' | 'onChange'> {
  name: string;
  onRename: (name: string) => void;
}

/** Renames with every keystroke. A field that is left blank gets back the name it had on entering. */
export function NameField({ name, onRename, ...rest }: NameFieldProps) {
  const [typing, setTyping] = useTypedText<{ text: string; before: string }>(name);
  return (
    <Input
      {...rest}
      value={typing?.text ?? name}
      onChange={({ target: { value } }) => {
        const before = typing?.before ?? name;
        setTyping({ text: value, before });
        onRename(value.trim() || before);
      }}
      onBlur={() => setTyping()}
    />
  );
}
