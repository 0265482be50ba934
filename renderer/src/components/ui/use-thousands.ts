import { useRef } from 'react';
import { isGroupedNumber } from '@/lib/format/numbers';

/**
 * The value of a number field has a point for either separator, and the browser takes a typed
 * "1.500" for one and a half.
 */
export function useThousands() {
  const separator = useRef('');
  /** "1500" once "1.500" was typed, which may become "1.500.000". */
  const grouped = useRef<string>(undefined);
  return {
    /** To be called with every input: takes out points between thousands. */
    join(field: HTMLInputElement, typed: string | null): void {
      if (typed === '.' || typed === ',') separator.current = typed;
      const [whole, rest = ''] = field.value.split('.');
      const isNextGroup = whole === grouped.current && rest.length === 3;
      if (separator.current !== '.' || !(isNextGroup || isGroupedNumber(field.value))) return;
      grouped.current = `${whole}${rest}`;
      field.value = grouped.current;
    },
    /** To be called when the field is left: a "2.5" that was taken stays two and a half, whatever follows. */
    settle(): void {
      separator.current = '';
      grouped.current = undefined;
    },
  };
}
