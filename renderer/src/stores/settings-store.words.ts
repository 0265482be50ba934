/*
 * Names the food markets in English, then German, for the settings labels.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  settings: {
    foodMarket: {
      de: ['Germany', 'Deutschland'],
      cy: ['Cyprus', 'Zypern'],
      ch: ['Switzerland', 'Schweiz'],
    },
  },
} satisfies Words;
