import type { ReactNode } from 'react';
import { Checkbox } from '@/components/ui/checkbox';
import type { RowKeyProps } from '@/hooks/use-row-keys';

interface ChoiceRowProps {
  id: string;
  selected: ReadonlySet<string>;
  onChange: (selected: ReadonlySet<string>) => void;
  disabled?: boolean | undefined;
  keys: RowKeyProps;
  children: ReactNode;
}

export function toggled(selected: ReadonlySet<string>, id: string): ReadonlySet<string> {
  const next = new Set(selected);
  if (!next.delete(id)) next.add(id);
  return next;
}

/** A person or a conversation in a list of which several can be chosen. */
export const ChoiceRow = ({ id, selected, onChange, disabled, keys, children }: ChoiceRowProps) => (
  <Checkbox
    {...(!disabled && keys)}
    checked={selected.has(id)}
    disabled={disabled}
    onChange={() => onChange(toggled(selected, id))}
    label={children}
    className="flex h-9 gap-3 rounded-control px-2 text-foreground hover:bg-surface-2"
  />
);
