import { useState } from 'react';
import { Input } from '@/components/ui/input';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { isValidTimeOfDay, normalizeTimeOfDay } from '../lib/server-prefs';

interface TimeFieldProps {
  label: string;
  value: string | undefined;
  disabled: boolean;
  onSave: (time: string) => Promise<unknown>;
}

/** Saves when it is left, since typing passes through other valid times. An invalid one reverts. */
export function TimeField({ label, value, disabled, onSave }: TimeFieldProps) {
  const [typed, setTyped] = useState<string>();
  const saved = normalizeTimeOfDay(value);
  const edited = isValidTimeOfDay(typed) && typed !== saved ? typed : undefined;
  async function commit(): Promise<void> {
    setTyped(undefined);
    if (edited) await onSave(edited);
  }
  // A tab that is closed by keyboard takes the field away without leaving it.
  useWindowCloseSave(() => edited !== undefined, commit);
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
