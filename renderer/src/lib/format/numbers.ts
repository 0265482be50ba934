import { finiteOrNull } from '@shared/core/numbers';
import { DATE_LOCALE } from '@shared/text/format-date';

/** Stands for a value that isn't there. Never a zero. */
export const NO_VALUE = '—';

/** Decimal columns arrive as text from some servers. */
export type NumberValue = number | string | null | undefined;

const formatters = new Map<string, Intl.NumberFormat>();

function write(value: number, least: number, most: number): string {
  const key = `${least}|${most}`;
  const format =
    formatters.get(key) ??
    new Intl.NumberFormat(DATE_LOCALE, {
      minimumFractionDigits: least,
      maximumFractionDigits: most,
      signDisplay: 'negative',
    });
  formatters.set(key, format);
  return format.format(value);
}

/** 1.234,50: always with so many decimals. */
export const formatFixed = (value: NumberValue, decimals: number, empty = NO_VALUE): string => {
  const number = finiteOrNull(value);
  return number === null ? empty : write(number, decimals, decimals);
};

export const formatNumber = (value: number, digits = 0): string => formatFixed(value, digits);

/** 1.234,5: no more decimals than that, and no zeros at the end. */
export const formatUpTo = (value: number, decimals: number): string => write(value, 0, decimals);

/** 7,5 */
export const formatRpe = (value: NumberValue): string => {
  const rpe = finiteOrNull(value);
  return rpe === null ? NO_VALUE : formatUpTo(rpe, 1);
};
