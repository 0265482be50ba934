import { finiteOrNull } from '@shared/core/numbers';
import { useRef } from 'react';
import { useTypedText } from '@/hooks/use-typed-text';
import { Input, type InputProps } from './ui/input';

export interface NumberInputProps extends Omit<InputProps, 'value' | 'onChange' | 'type'> {
  /** 1 for whole numbers: it decides whether a typed "1,900" can be a fraction. */
  step: number | 'any';
  value: number | null | undefined;
  /** Null for an emptied field. */
  onChange: (value: number | null) => void;
  /** For an editor that saves without a button, which would refuse what lies above `max`. */
  refusesExcess?: boolean | undefined;
}

/**
 * Keeps what is typed while it has the focus, whatever the caller makes of the number. An entry
 * that is no number, such as "-" or "2e", gives back the value from before the typing.
 */
export function NumberInput({ value, onChange, refusesExcess, ...field }: NumberInputProps) {
  const [typed, setTyped] = useTypedText(finiteOrNull(value));
  const before = useRef<number | null>(null);
  return (
    <Input
      {...field}
      type="number"
      value={typed ?? finiteOrNull(value) ?? ''}
      onChange={({ target, nativeEvent }) => {
        const isPoint = nativeEvent instanceof InputEvent && nativeEvent.data === '.';
        if (typed === undefined) before.current = finiteOrNull(value);
        // "82." is a number to come, "82," is one already.
        else if (isPoint && typed) before.current = finiteOrNull(typed);
        setTyped(target.value);
        const { badInput, rangeOverflow } = target.validity;
        // The check marks the field.
        const isRefused = badInput || (refusesExcess && rangeOverflow && !target.checkValidity());
        onChange(isRefused ? before.current : finiteOrNull(target.value));
      }}
      onBlur={({ target }) => {
        const { badInput, rangeOverflow } = target.validity;
        // Whoever presses the button of a form leaves the field first, and the form is to refuse it.
        const isRefused =
          badInput && target.closest('[role="dialog"], form:has([type="submit"]:enabled)');
        if (isRefused || (refusesExcess && rangeOverflow)) return;
        // Its value already reads as empty, so rendering an empty one would leave the text.
        if (badInput) target.value = '';
        setTyped();
      }}
    />
  );
}
