/*
 * Sets a label and a switch at opposite ends of a row, tied by a generated id so that pressing the
 * label works the switch.
 */
import { useId } from 'react';
import { Switch } from './switch';

interface SwitchRowProps {
  label: string;
  /**
   * Null and undefined show as off. They are turned into false because `Switch` would keep its own
   * state if it got undefined.
   */
  checked: boolean | null | undefined;
  disabled?: boolean;
  onChange: (checked: boolean) => void;
}

export function SwitchRow({ label, checked, disabled, onChange }: SwitchRowProps) {
  const id = useId();
  return (
    <div className="flex min-h-6 items-center justify-between gap-3">
      <label htmlFor={id}>{label}</label>
      <Switch id={id} checked={Boolean(checked)} disabled={disabled} onCheckedChange={onChange} />
    </div>
  );
}
