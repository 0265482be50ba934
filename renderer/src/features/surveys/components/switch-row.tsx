/*
 * A switch with its label at the other end of the row, tied by a generated id. An undefined value
 * shows as off.
 */
import { useId } from 'react';
import { Switch } from '@/components/ui';

interface SwitchRowProps {
  label: string;
  checked: boolean | undefined;
  onChange: (checked: boolean) => void;
}

export function SwitchRow({ label, checked, onChange }: SwitchRowProps) {
  const id = useId();
  return (
    <div className="flex min-h-6 items-center justify-between gap-3">
      <label htmlFor={id}>{label}</label>
      <Switch id={id} checked={Boolean(checked)} onCheckedChange={onChange} />
    </div>
  );
}
