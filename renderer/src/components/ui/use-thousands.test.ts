import { formatUpTo } from '@shared/text/format-number';
import fc from 'fast-check';
import { afterAll, expect, it } from 'vitest';
import { showLanguage } from '@/i18n';
import { parseInputNumber, pastedNumber } from '@/lib/format/numbers';
import { type NumberField, rangeOf, thousandsReader } from './use-thousands';

type Range = Omit<NumberField, 'value'>;

const WHOLE: Range = { min: '0', max: '', step: '1' };
const ANY: Range = { min: '', max: '', step: 'any' };
const LITRES: Range = { min: '0', max: '20', step: 'any' };
const CENTS: Range = { min: '0', max: '10000', step: '0.01' };

/** Like the browser, which has a point for either mark in the value. */
function typeInto(range: Range, text: string): number {
  const field = { ...range, value: '' };
  const reader = thousandsReader();
  for (const key of text) {
    field.value += key === ',' ? '.' : key;
    reader.join(field, key);
  }
  return Number(field.value);
}

const readings = (range: Range, text: string) => [
  typeInto(range, text),
  parseInputNumber(text, rangeOf({ ...range, value: '' })),
  Number(pastedNumber(text, rangeOf({ ...range, value: '' }))?.replace(',', '.')),
];

const SCREENS = [
  ['de', 'de-DE'],
  ['en', 'de-DE'],
  ['en', 'en'],
] as const;

afterAll(() => showLanguage('de'));

it.each(SCREENS)('reads back what %s screens show in the notation of %s', async (...screen) => {
  const [language, notation] = screen;
  await showLanguage(language);
  const shown = fc.constantFrom(WHOLE, ANY, LITRES, CENTS).chain((range) => {
    const decimals = range === WHOLE ? 0 : 2;
    const most = Number(range.max || 10_000_000) * 10 ** decimals;
    const least = range.min ? 0 : -most;
    return fc.record({
      range: fc.constant(range),
      decimals: fc.constant(decimals),
      value: fc.integer({ min: least, max: most }).map((units) => units / 10 ** decimals + 0),
    });
  });
  fc.assert(
    fc.property(shown, ({ range, decimals, value }) => {
      const text = formatUpTo(value, decimals, notation);
      expect(readings(range, text), text).toEqual([value, value, value]);
    }),
  );
});

it.each([
  // In a field of whole numbers, or of a few litres, either mark can mean only one thing.
  ['1,900', WHOLE, 1900, 1900],
  ['1.900', WHOLE, 1900, 1900],
  ['1,250', LITRES, 1.25, 1.25],
  ['1.250', LITRES, 1.25, 1.25],
  ['1,900', ANY, 1.9, 1900],
  ['1.900', ANY, 1900, 1900],
] as const)('reads %s in a field of %j', async (text, range, german, english) => {
  await showLanguage('de');
  expect(readings(range, text)).toEqual([german, german, german]);
  await showLanguage('en');
  expect(readings(range, text)).toEqual([english, english, english]);
});
