/*
 * Checks that a number comes out the same whether it is typed key by key, parsed as text or
 * pasted. One test generates numbers, writes them as a screen would and reads them back; the other
 * fixes the outcome for texts whose mark could be a decimal or a thousands mark. Both switch the
 * language first, because the reading depends on it.
 */
import { formatExactly, formatUpTo } from '@shared/text/format-number';
import fc from 'fast-check';
import { afterAll, expect, it } from 'vitest';
import { showLanguage } from '@/i18n';
import { parseInputNumber, pastedNumber } from '@/lib/format/numbers';
import { type NumberField, rangeOf, thousandsReader } from './use-thousands';

type Range = Omit<NumberField, 'value'>;

const WHOLE: Range = { min: '0', max: '', step: '1' };
const ANY: Range = { min: '', max: '', step: 'any' };
const PRICE: Range = { min: '0', max: '', step: '0.01' };
const LITRES: Range = { min: '0', max: '20', step: 'any' };

/** Like the browser, which has a point for either mark in the value. */
function typeInto(range: Range, text: string): number {
  // Field and reader start empty for each text, since the reader remembers the last mark and
  // group. In a field of whole numbers "1,900" stands as "1.900" after its last key, and join then
  // turns it into "1900".
  const field = { ...range, value: '' };
  const reader = thousandsReader();
  for (const key of text) {
    field.value += key === ',' ? '.' : key;
    reader.join(field, key);
  }
  return Number(field.value);
}

/**
 * The three ways in a fixed order: typed, parsed, pasted. A paste that yields nothing becomes NaN
 * and so fails the comparison.
 */
const readings = (range: Range, text: string) => [
  typeInto(range, text),
  parseInputNumber(text, rangeOf({ ...range, value: '' })),
  Number(pastedNumber(text, rangeOf({ ...range, value: '' }))?.replace(',', '.')),
];

/**
 * The middle pair has English read numbers written in the notation of de-DE.
 */
const SCREENS = [
  ['de', 'de-DE'],
  ['en', 'de-DE'],
  ['en', 'en'],
] as const;

afterAll(() => showLanguage('de'));

it.each(SCREENS)(
  'reads back in every field what %s screens show in the notation of %s',
  async (...screen) => {
    const [language, notation] = screen;
    await showLanguage(language);
    const shown = fc
      .record({
        value: fc.integer({ min: -1e9, max: 1e9 }).map((hundredths) => hundredths / 100 + 0),
        step: fc.constantFrom('any', '0.01', '1'),
        below: fc.option(fc.nat(10_000)),
        above: fc.option(fc.nat(10_000)),
        write: fc.constantFrom(formatUpTo, formatExactly),
      })
      .map(({ value, step, below, above, write }) => {
        // Rounding -0.3 gives -0, which toEqual tells apart from 0; adding 0 removes the sign.
        const number = step === '1' ? Math.round(value) + 0 : value;
        // The limits always enclose the number: -2.5 with both distances 0 gets -3 and -2.
        const min = below === null ? '' : String(Math.floor(number) - below);
        const max = above === null ? '' : String(Math.ceil(number) + above);
        return {
          number,
          range: { min, max, step },
          text: write(number, step === '1' ? 0 : 2, notation),
        };
      });
    fc.assert(
      fc.property(shown, ({ range, number, text }) => {
        expect(readings(range, text), text).toEqual([number, number, number]);
      }),
    );
  },
);

it.each([
  // In a field of whole numbers, or of a few litres, either mark can mean only one thing.
  ['1,900', WHOLE, 1900, 1900],
  ['1.900', WHOLE, 1900, 1900],
  ['1,250', LITRES, 1.25, 1.25],
  ['1.250', LITRES, 1.25, 1.25],
  // A price has two decimals at most.
  ['1,900', PRICE, 1900, 1900],
  ['1,900', ANY, 1.9, 1900],
  ['1.900', ANY, 1900, 1900],
] as const)('reads %s in a field of %j', async (text, range, german, english) => {
  // Only "1,900" in the field without limits depends on the language: 1.9 in German, 1900 in
  // English.
  await showLanguage('de');
  expect(readings(range, text)).toEqual([german, german, german]);
  await showLanguage('en');
  expect(readings(range, text)).toEqual([english, english, english]);
});
