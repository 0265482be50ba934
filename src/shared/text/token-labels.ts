import { LANGUAGES, languageOf } from './language';

/** The English and the German label of each stored token. */
export type TokenLabels = Readonly<Record<string, readonly [en: string, de: string]>>;

/** A token without a label is shown as it was stored: older rows hold people's own words. */
export const labelFrom =
  (labels: TokenLabels) =>
  (token: string, locale: string): string =>
    (Object.hasOwn(labels, token) && labels[token]?.[LANGUAGES.indexOf(languageOf(locale))]) ||
    token;
