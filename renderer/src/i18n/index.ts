import { isLanguage } from '@shared/language';
import i18next from 'i18next';
import { initReactI18next } from 'react-i18next';
import { type Resource, resourceFor } from './catalogue';
import { words } from './words';

declare module 'i18next' {
  interface CustomTypeOptions {
    resources: { translation: Resource<typeof words> };
    returnNull: false;
  }
}

/** The one translation instance; outside components call `i18n.t`. */
export const i18n = i18next.createInstance();

void i18n.use(initReactI18next).init({
  lng: 'de',
  fallbackLng: 'en',
  resources: {
    en: { translation: resourceFor(words, 'en') },
    de: { translation: resourceFor(words, 'de') },
  },
  interpolation: { escapeValue: false },
  returnNull: false,
  initAsync: false,
});

/** Shows another language, in this page only; who tells the others is `language-sync`. */
export async function showLanguage(language: unknown): Promise<void> {
  if (!isLanguage(language)) return;
  document.documentElement.lang = language;
  await i18n.changeLanguage(language);
}
