/*
 * Compares the functions that `useTranslation` hands to components with `i18n.t`, which serves as
 * the reference. The second test fixes how numbers are written inside a text.
 */
import { renderHook } from '@testing-library/react';
import { useTranslation } from 'react-i18next';
import { expect, it } from 'vitest';
import { i18n, showLanguage } from '.';

it('gives components the same texts as the instance, in the language on screen', async () => {
  const { result } = renderHook(() => [
    useTranslation().t,
    useTranslation(undefined, { keyPrefix: 'common' }).t,
  ]);
  // English comes twice, so the last round meets functions and texts that were already kept in the
  // first.
  for (const language of ['en', 'de', 'en']) {
    await showLanguage(language);
    const [t, common] = result.current;
    for (const args of [
      ['save'],
      ['pending', { count: 1 }],
      ['pending', { count: 3 }],
      ['missing', { defaultValue: 'stored name' }],
      ['missing', 'stored name'],
      [['missing', 'cancel']],
      ['dateRange', { returnObjects: true }],
    ]) {
      const [key, values] = args;
      // Makes a list of either form: `save` becomes `common.save` alone, and the alternatives
      // `missing` and `cancel` both get the prefix.
      const keys = [key].flat().map((each) => `common.${each}`);
      const expected = Reflect.apply(i18n.t, i18n, [keys, values]);
      expect(Reflect.apply(t ?? i18n.t, null, [keys, values])).toEqual(expected);
      expect(Reflect.apply(common ?? i18n.t, null, args)).toEqual(expected);
      // A key in a list goes to the original function, so the direct lookup needs a plain string
      // to be tested.
      if (!Array.isArray(key)) {
        expect(Reflect.apply(t ?? i18n.t, null, [keys[0], values])).toEqual(expected);
      }
    }
  }
});

it('writes counts in texts like the figures beside them', () => {
  // The dots stay although `lng` is English, as the formatter ignores the language.
  expect(i18n.t('common.pagination.range', { from: 1151, to: 1200, total: 1208, lng: 'en' })).toBe(
    '1.151–1.200 of 1.208',
  );
});
