/*
 * Supplies the default text of the unsaved-words strip, English before German.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  auth: {
    unsavedTexts: [
      'Your last session ended before this could be saved:',
      'Deine letzte Sitzung endete, bevor das gespeichert werden konnte:',
    ],
  },
} satisfies Words;
