import { useEffect, useRef } from 'react';
import { hasUnfinishedYear } from '@/lib/editors/unreadable-entry';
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

/** Emits only complete values, and null when it was really emptied. */
export function DateTimeInput({ value, onChange, ...rest }: DateTimeInputProps) {
  const ref = useRef<HTMLInputElement>(null);

  // As a controlled value it would overwrite what is being typed.
  const showValue = () => {
    if (ref.current) ref.current.value = value ?? '';
  };
  useEffect(() => {
    if (ref.current !== document.activeElement) showValue();
  });

  const tell = (input: HTMLInputElement) => {
    if (!input.validity.badInput && !hasUnfinishedYear(input)) onChange(input.value || null);
  };

  return (
    <Input
      {...rest}
      ref={ref}
      defaultValue={value ?? ''}
      onBlur={showValue}
      onChange={({ target }) => tell(target)}
      // Emptied part by part it has no value from the first part on: the last one fires no change.
      onKeyUp={({ key, currentTarget }) => {
        const removes = key === 'Backspace' || key === 'Delete';
        if (removes && value && !currentTarget.value) tell(currentTarget);
      }}
    />
  );
}
