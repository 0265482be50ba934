/*
 * A compact text input for a cell of the set table that reports its text through `onText` unless
 * it is read-only; attributes placed before the spread are defaults that a caller can replace,
 * while `className` is merged.
 */
import type { ComponentPropsWithoutRef } from 'react';
import { FIELD_BOX } from '@/components/ui/field';
import { cn } from '@/lib/cn';

interface CellInputProps extends ComponentPropsWithoutRef<'input'> {
  onText: (text: string) => void;
}

export const CellInput = ({ onText, className, placeholder = '—', ...rest }: CellInputProps) => (
  <input
    type="text"
    inputMode="decimal"
    autoComplete="off"
    spellCheck={false}
    // Its column decides the width.
    size={1}
    data-cell
    placeholder={placeholder}
    onChange={({ target }) => rest.readOnly || onText(target.value)}
    {...rest}
    className={cn(FIELD_BOX, 'figures h-6 min-w-0 text-right', className)}
  />
);
