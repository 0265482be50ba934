import { finiteOrNull, roundTo } from '@shared/core/numbers';
import { formatExactly, formatUpTo } from '@shared/text/format-number';

export { formatUpTo };

/** Shown for a value that isn't there. Never a zero. */
export const NO_VALUE = '—';

/** Decimal columns arrive as text from some servers. */
export type NumberValue = number | string | null | undefined;

/** 1.234,50: always with so many decimals. */
export const formatFixed = (value: NumberValue, decimals: number, empty = NO_VALUE): string => {
  const number = finiteOrNull(value);
  return number === null ? empty : formatExactly(number, decimals);
};

export const formatNumber = (value: number, digits = 0): string => formatFixed(value, digits);

/** 87%: a percentage, not a fraction. */
export const formatPercent = (value: NumberValue): string => {
  const percent = finiteOrNull(value);
  return percent === null ? NO_VALUE : `${Math.round(percent)}%`;
};

/** 1234,5 for an input: without grouping, which would be read back as a decimal point. */
export const formatInputNumber = (value: number | null): string =>
  value === null ? '' : String(roundTo(value, 2)).replace('.', ',');

/** Whether the points in a typed number separate thousands, as in "1.500". */
export const isGroupedNumber = (text: string): boolean =>
  /^-?[1-9]\d{0,2}(\.\d{3})+(,\d*)?$/.test(text);

/** What is typed into a text field: "82,5", "82.5" or, grouped as it is shown, "1.500". */
export function parseInputNumber(text: string): number | null {
  const plain = plainNumber(text.trim());
  return plain === null ? null : Number(plain);
}

function plainNumber(typed: string): string | null {
  const plain = (isGroupedNumber(typed) ? typed.replaceAll('.', '') : typed).replace(',', '.');
  return /^-?(\d+\.?\d*|\.\d+)$/.test(plain) ? plain : null;
}

/**
 * What is copied from a table or a page, as one would type it into a number field: "1500,5" for
 * "1.500,5 kcal" or "1 500,5". Null for anything but one number, such as two cells.
 */
export function pastedNumber(text: string): string | null {
  const bare = text
    .trim()
    .replace(/\s*[\p{L}%]+$/u, '')
    .replace(/(?<=\d)[ \u00a0\u202f'’](?=\d{3}(\D|$))/g, '');
  return plainNumber(bare)?.replace('.', ',') ?? null;
}

/** 7,5 */
export const formatRpe = (value: NumberValue): string => {
  const rpe = finiteOrNull(value);
  return rpe === null ? NO_VALUE : formatUpTo(rpe, 1);
};
