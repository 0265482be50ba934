import { isFiniteNumber, isOneOf } from '@shared/core/guards';
import { formatUpTo } from '@shared/text/format-number';
import { LANGUAGES, type Language } from '@shared/text/language';
import i18next, { type FormatterModule } from 'i18next';
import { initReactI18next, setI18n } from 'react-i18next';
import { forComponents } from './component-texts';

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
    // Until both are loaded, a text is better read in the other one than not at all.
    fallbackLng: [...LANGUAGES],
    resources: {},
    interpolation: { escapeValue: false, alwaysFormat: true },
    returnNull: false,
    initAsync: false,
  });

setI18n(forComponents(i18n));

const TEXTS = { en: () => import('./texts-en'), de: () => import('./texts-de') } as const;

/** A page starts with the texts of the language that it shows; the other's follow while it rests. */
export async function loadTexts(language: Language): Promise<void> {
  if (i18n.hasResourceBundle(language, 'translation')) return;
  const { texts } = await TEXTS[language]();
  i18n.addResourceBundle(language, 'translation', texts, false, true, { skipCopy: true });
}

let wanted: unknown;

/** Shows another language, in this page only; `language-sync` notifies the others. */
export async function showLanguage(language: unknown): Promise<void> {
  if (!isOneOf(LANGUAGES, language)) return;
  wanted = language;
  await loadTexts(language);
  // Whoever waits to draw the page needs the texts that it will show.
  if (wanted !== language) return showLanguage(wanted);
  document.documentElement.lang = language;
  await i18n.changeLanguage(language);
}
