import { useState } from 'react';
import { Input } from '@/components/ui/input';
import { isValidTimeOfDay, normalizeTimeOfDay } from '../lib/server-prefs';

interface TimeFieldProps {
  label: string;
  value: string | undefined;
  disabled: boolean;
  onSave: (time: string) => void;
}

/** Saves when it is left, since typing passes through other valid times. An invalid one reverts. */
export function TimeField({ label, value, disabled, onSave }: TimeFieldProps) {
  const [typed, setTyped] = useState<string>();
  const saved = normalizeTimeOfDay(value);
  function commit() {
    if (isValidTimeOfDay(typed) && typed !== saved) onSave(typed);
    setTyped(undefined);
  }
  return (
    <Input
      type="time"
      label={label}
      disabled={disabled}
      value={typed ?? saved}
      onChange={({ target }) => setTyped(target.value)}
      onBlur={commit}
      onKeyDown={({ key }) => key === 'Enter' && commit()}
      className="figures w-auto"
    />
  );
}
