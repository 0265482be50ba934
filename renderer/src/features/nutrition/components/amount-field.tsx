import { useRef } from 'react';
import { NumberInput, type NumberInputProps } from '@/components/number-input';
import { cn } from '@/lib/cn';

interface AmountFieldProps extends Omit<NumberInputProps, 'onChange'> {
  /** Undefined for an emptied field; never negative. */
  onChange: (value: number | undefined) => void;
}

const roomFor = (unit: string) => ['pr-5', 'pr-5', 'pr-7', 'pr-9'][unit.length] ?? 'pr-14';

/** A figure in a dense table. */
export const AmountField = ({ onChange, className, ...field }: AmountFieldProps) => (
  <NumberInput
    min={0}
    refusesExcess
    placeholder="-"
    {...field}
    onChange={(value) => onChange(value === null ? undefined : Math.max(0, value))}
    className={cn(
      'figures h-7 min-w-0 pl-1 text-right',
      field.unit && roomFor(field.unit),
      className,
    )}
  />
);

interface QuantityFieldProps<Item> extends Omit<AmountFieldProps, 'onChange' | 'step'> {
  item: Item;
  /** `before` is the item as it was when the typing began, so that "2", "20", "200" don't drift. */
  onChange: (before: Item, quantity: number) => void;
}

/**
 * The quantity of something with nutrients. Nothing can be scaled back up from 0, so a field that
 * is emptied or set to 0 means the quantity that it had before the typing.
 */
export function QuantityField<Item>({ item, onChange, ...field }: QuantityFieldProps<Item>) {
  const before = useRef({ item, quantity: field.value });
  return (
    <AmountField
      {...field}
      step="any"
      onFocus={() => {
        before.current = { item, quantity: field.value };
      }}
      onChange={(typed) => {
        const quantity = typed || before.current.quantity;
        if (quantity) onChange(before.current.item, quantity);
      }}
    />
  );
}
