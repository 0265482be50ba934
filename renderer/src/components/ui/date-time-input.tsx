import { useEffect, useRef } from 'react';
import { isUnreadable } from '@/lib/editors/unreadable-entry';
import { hasLeft } from '@/lib/input/has-left';
import { Input } from './input';

interface DateTimeInputProps {
  type: 'date' | 'time';
  /** `YYYY-MM-DD` or `HH:MM`. */
  value: string | null | undefined;
  onChange: (value: string | null) => void;
  label?: string;
  'aria-label'?: string;
  className?: string;
}

/** Emits only complete values, null when it was really emptied, and the former one after "31.6.". */
export function DateTimeInput({ value, onChange, ...rest }: DateTimeInputProps) {
  const ref = useRef<HTMLInputElement>(null);
  const before = useRef(value);

  // As a controlled value it would overwrite what is being typed.
  const showValue = () => {
    if (ref.current) ref.current.value = value ?? '';
  };
  useEffect(() => {
    if (ref.current !== document.activeElement) showValue();
  });

  const tell = (input: HTMLInputElement) => {
    if (!isUnreadable(input)) onChange(input.value || null);
  };

  return (
    <Input
      {...rest}
      ref={ref}
      defaultValue={value ?? ''}
      onFocus={() => {
        before.current = value;
      }}
      onBlur={({ target }) => {
        if (isUnreadable(target)) onChange(before.current ?? null);
        if (hasLeft(target)) showValue();
      }}
      onChange={({ target }) => tell(target)}
      // Emptied part by part it has no value from the first part on: the last one fires no change.
      onKeyUp={({ key, currentTarget }) => {
        const removes = key === 'Backspace' || key === 'Delete';
        if (removes && value && !currentTarget.value) tell(currentTarget);
      }}
    />
  );
}
