import type { Words } from '@/i18n/catalogue';

export const words = {
  analytics: {
    scope: {
      portfolio: ['All clients', 'Alle Klienten'],
      choose: ['Choose a client', 'Klient wählen'],
      clear: ['Show the whole portfolio', 'Gesamtes Portfolio anzeigen'],
    },
  },
} satisfies Words;
