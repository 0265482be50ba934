import { finiteOrNull } from '@shared/core/numbers';
import { useState } from 'react';
import { Input, type InputProps } from './ui/input';

interface NumberInputProps extends Omit<InputProps, 'value' | 'onChange' | 'type'> {
  value: number | null | undefined;
  /** Null for an emptied field. */
  onChange: (value: number | null) => void;
}

/** Keeps what is typed while it has the focus, whatever the caller makes of the number. */
export function NumberInput({ value, onChange, ...field }: NumberInputProps) {
  const [typed, setTyped] = useState<string>();
  return (
    <Input
      step="any"
      {...field}
      type="number"
      value={typed ?? finiteOrNull(value) ?? ''}
      onChange={({ target }) => {
        setTyped(target.value);
        onChange(finiteOrNull(target.value));
      }}
      onBlur={() => setTyped(undefined)}
    />
  );
}
