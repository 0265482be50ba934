import { finiteOrNull } from '@shared/core/numbers';
import { useState } from 'react';
import { type NumberRange, plainNumber } from '@/lib/format/numbers';

export type NumberField = Pick<HTMLInputElement, 'value' | 'min' | 'max' | 'step'>;

/** Without a step, the browser counts in whole numbers. */
export const rangeOf = ({ min, max, step }: NumberField): NumberRange => ({
  min: finiteOrNull(min) ?? undefined,
  max: finiteOrNull(max) ?? undefined,
  step: step === 'any' ? step : (finiteOrNull(step) ?? 1),
});

/**
 * The value of a number field has a point for either mark, and the browser takes a typed "1.500"
 * or "1,500" for one and a half.
 */
export function thousandsReader() {
  let mark = '';
  /** "1500" once "1.500" was typed, which may become "1.500.000". */
  let grouped: { whole: string; mark: string } | undefined;
  let last: 'figure' | 'other' | undefined;
  return {
    /**
     * To be called before every character. The field drops what is between the figures of "7h30", "1/2" and
     * "5 to 8", and would take 730 hours of sleep, 12 spoons of salt and 58 repetitions.
     */
    beginsAnother(character: string): boolean {
      if (/[\s.,+-]/.test(character)) return false;
      const isFigure = /\p{N}/u.test(character);
      const isAnother = isFigure && (last === 'other' || /\D/.test(character));
      last = isFigure ? 'figure' : last && 'other';
      return isAnother;
    },
    /** To be called with every input: the field shows at once how three digits after a mark are read. */
    join(field: NumberField, typed: string | null): void {
      if (typed === null) last = undefined;
      if (typed === '.' || typed === ',') mark = typed;
      const [whole = '', rest = ''] = field.value.split('.');
      if (!mark || rest.length !== 3) return;
      const isNextGroup = grouped?.whole === whole && grouped.mark === mark;
      const read = isNextGroup
        ? `${whole}${rest}`
        : plainNumber(`${whole}${mark}${rest}`, rangeOf(field));
      if (read === null) return;
      if (!read.includes('.')) grouped = { whole: read, mark };
      const shown = String(Number(read));
      if (shown !== field.value) field.value = shown;
    },
    /** To be called when the cursor moves: a "2.5" that was taken stays two and a half, whatever follows. */
    settle(): void {
      mark = '';
      grouped = undefined;
      last = undefined;
    },
  };
}

export const useThousands = () => useState(thousandsReader)[0];
