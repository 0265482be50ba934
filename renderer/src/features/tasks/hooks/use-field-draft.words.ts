/*
 * Wording for a refused entry, English first and then German.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  fieldDraft: {
    refused: ['Not saved. {{reason}}.', 'Nicht gespeichert. {{reason}}.'],
  },
} satisfies Words;
