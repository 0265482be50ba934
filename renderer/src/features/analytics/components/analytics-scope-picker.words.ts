/*
 * English and German texts for the scope picker's button and its clear action.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  analytics: {
    scope: {
      portfolio: ['All clients', 'Alle Klienten'],
      clear: ['Show the whole portfolio', 'Gesamtes Portfolio anzeigen'],
    },
  },
} satisfies Words;
