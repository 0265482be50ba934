/*
 * Reports whole numbers from 1 up to a maximum and leaves the caller's value alone for any other
 * input.
 */
import { useState } from 'react';
import { Input } from '../input';

interface WholeNumberFieldProps {
  value: number | null;
  max?: number;
  onChange: (value: number) => void;
  'aria-label': string;
}

/** Takes nothing but numbers in its range; emptied, it waits for one while it has the focus. */
export function WholeNumberField({ value, max, onChange, ...rest }: WholeNumberFieldProps) {
  // The caller still holds the old number, which would otherwise reappear as soon as the field is
  // emptied.
  const [emptied, setEmptied] = useState(false);
  return (
    <Input
      {...rest}
      type="number"
      min={1}
      max={max}
      value={emptied ? '' : (value ?? '')}
      className="figures field-sizing-content w-auto min-w-14"
      onBlur={() => setEmptied(false)}
      onChange={({ target }) => {
        const number = Number(target.value);
        // Without the focus, no blur would follow to end this state.
        setEmptied(target.value === '' && target === document.activeElement);
        // Empty text becomes 0 and fails here, as does 1.5.
        if (Number.isSafeInteger(number) && number >= 1 && number <= (max ?? Infinity)) {
          onChange(number);
        }
      }}
    />
  );
}
