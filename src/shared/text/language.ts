/** The interface languages; texts in both languages are side by side in this order. */
export const LANGUAGES = ['en', 'de'] as const;
export type Language = (typeof LANGUAGES)[number];

/** English for any other language. */
export const languageOf = (locale: string): Language =>
  locale.toLowerCase().startsWith('de') ? 'de' : 'en';
