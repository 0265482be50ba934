/*
 * Checks the country list that is computed from the runtime's own `Intl` data, and the look-up and
 * code check beside it.
 */
import { describe, expect, it } from 'vitest';
import { countryName, countryOptions, isCountryCode } from './countries';

describe('countryOptions', () => {
  it.each(['de', 'en'])('names every country once, in order (%s)', (locale) => {
    const countries = countryOptions(locale);
    const names = countries.map(({ name }) => name);
    expect(new Set(names).size).toBe(countries.length);
    expect(countries.length).toBeGreaterThan(240);
    // Sorts a copy, because the cache hands out the same array to each caller.
    expect(names).toEqual([...names].sort(new Intl.Collator(locale).compare));
    // `toBe` compares identity: the second call has to come from the cache.
    expect(countryOptions(locale)).toBe(countries);
  });

  it('has neither unions of countries nor withdrawn codes', () => {
    const codes = countryOptions('de').map(({ code }) => code);
    for (const code of ['EU', 'UN', 'ZZ', 'DD', 'UK', 'SU']) expect(codes).not.toContain(code);
    expect(codes).toEqual(expect.arrayContaining(['DE', 'GB', 'RU']));
  });

  // The first is a well-formed tag without names; the second makes `supportedLocalesOf` throw.
  // Both have to end in English.
  it.each(['tlh-x-none', 'not a locale'])('falls back to English for %s', (locale) => {
    expect(countryName('de', locale)).toBe('Germany');
  });
});

it('returns the code itself when it has no name', () => {
  expect([countryName(' de ', 'de'), countryName('qq', 'de'), countryName(' ', 'de')]).toEqual([
    'Deutschland',
    'QQ',
    '',
  ]);
});

// Only the form counts, after trimming: two letters, whether or not a country has them.
it.each([
  [' de ', true],
  ['DEU', false],
  ['D', false],
  ['D1', false],
  ['', false],
])('isCountryCode("%s") is %s', (value, answer) => {
  expect(isCountryCode(value)).toBe(answer);
});
