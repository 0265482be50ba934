import { DATE_LOCALE } from './format-date';

/** Building a formatter costs far more than using it. */
const formatters = new Map<string, Intl.NumberFormat>();

function write(value: number, least: number, most: number, locale: string): string {
  const key = `${locale}|${least}|${most}`;
  const format =
    formatters.get(key) ??
    new Intl.NumberFormat(locale, {
      minimumFractionDigits: least,
      maximumFractionDigits: most,
      signDisplay: 'negative',
    });
  formatters.set(key, format);
  return format.format(value);
}

/** 1.234,50: always with so many decimals. */
export const formatExactly = (value: number, decimals: number, locale = DATE_LOCALE): string =>
  write(value, decimals, decimals, locale);

/** 1.234,5: no more decimals than that, and no zeros at the end. */
export const formatUpTo = (value: number, decimals: number, locale = DATE_LOCALE): string =>
  write(value, 0, decimals, locale);
