import { isFiniteNumber } from '@shared/core/guards';
import { formatUpTo } from '@shared/text/format-number';
import { isLanguage } from '@shared/text/language';
import i18next, { type FormatterModule } from 'i18next';
import { initReactI18next, setI18n } from 'react-i18next';
import { resourceFor } from './catalogue';
import { forComponents } from './component-texts';
import { wordFiles } from './word-files';

/**
 * Writes the numbers of all texts like the figures beside them: 1.208 exercises, 1,5 servings.
 * What has a notation of its own, such as a year, comes as text.
 */
const numbers: FormatterModule = {
  type: 'formatter',
  init() {},
  add() {},
  addCached() {},
  format: (value) => (isFiniteNumber(value) ? formatUpTo(value, 2) : value),
};

/** The one translation instance; outside components call `i18n.t`. */
export const i18n = i18next.createInstance();

void i18n
  .use(initReactI18next)
  .use(numbers)
  .init({
    lng: 'de',
    fallbackLng: 'en',
    resources: {
      en: { translation: resourceFor(wordFiles, 'en') },
      de: { translation: resourceFor(wordFiles, 'de') },
    },
    interpolation: { escapeValue: false, alwaysFormat: true },
    returnNull: false,
    initAsync: false,
  });

setI18n(forComponents(i18n));

/** Shows another language, in this page only; `language-sync` notifies the others. */
export async function showLanguage(language: unknown): Promise<void> {
  if (!isLanguage(language)) return;
  document.documentElement.lang = language;
  await i18n.changeLanguage(language);
}
