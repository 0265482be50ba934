/*
 * Holds the field's error message in English and German, and adds its type to the catalogue's.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  fieldDraft: {
    invalid: [
      'Not saved: enter a complete, valid value.',
      'Nicht gespeichert: Gib einen vollständigen, gültigen Wert ein.',
    ],
  },
} satisfies Words;

declare module '@/i18n/catalogue' {
  interface WordFiles {
    useFieldDraft: typeof words;
  }
}
