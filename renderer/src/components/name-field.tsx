import { Input, type InputProps } from '@/components/ui/input';
import { useTypedText } from '@/hooks/use-typed-text';
import { hasLeft } from '@/lib/input/has-left';

interface NameFieldProps extends Omit<InputProps, 'value' | 'onChange'> {
  name: string;
  /** What is typed next replaces the name that something new was given. */
  isNew?: boolean;
  onRename: (name: string) => void;
}

// Not on every focus: a later click into the field is there to add a word.
const startAnew = (field: HTMLInputElement | null) => field?.select();

/** Renames with every keystroke. A field that is left blank gets back the name it had on entering. */
export function NameField({ name, isNew = false, onRename, ...rest }: NameFieldProps) {
  const [typing, setTyping] = useTypedText<{ text: string; before: string }>(name);
  return (
    <Input
      autoFocus={isNew}
      ref={isNew ? startAnew : undefined}
      {...rest}
      value={typing?.text ?? name}
      onChange={({ target: { value } }) => {
        const before = typing?.before ?? name;
        setTyping({ text: value, before });
        onRename(value.trim() || before);
      }}
      onBlur={({ target }) => hasLeft(target) && setTyping()}
    />
  );
}
