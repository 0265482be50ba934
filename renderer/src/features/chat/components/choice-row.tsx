/*
 * Renders one checkbox row of a multiple choice whose state lives with the caller. A press copies
 * the chosen ids, toggles this one and hands a new set to `onChange`, so the given set stays
 * unchanged.
 */
import type { ReactNode } from 'react';
import { Checkbox } from '@/components/ui/checkbox';
import type { RowKeyProps } from '@/hooks/use-row-keys';
import { toggled } from '@/lib/toggled';

interface ChoiceRowProps {
  id: string;
  selected: ReadonlySet<string>;
  onChange: (selected: ReadonlySet<string>) => void;
  disabled?: boolean | undefined;
  /**
   * Left off while the row is disabled.
   */
  keys: RowKeyProps;
  children: ReactNode;
}

/** A person or a conversation in a list of which several can be chosen. */
export const ChoiceRow = ({ id, selected, onChange, disabled, keys, children }: ChoiceRowProps) => (
  <Checkbox
    {...(!disabled && keys)}
    checked={selected.has(id)}
    disabled={disabled}
    onChange={() => onChange(new Set(toggled([...selected], id)))}
    label={children}
    className="flex h-9 gap-3 rounded-control px-2 text-foreground hover:bg-surface-2"
  />
);
