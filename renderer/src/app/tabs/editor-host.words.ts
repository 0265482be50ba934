/*
 * English and German texts for an editor area without tabs and for a tab whose type has no page,
 * each pair with English first.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  shell: {
    emptyEditor: {
      title: ['Nothing is open', 'Nichts geöffnet'],
      hint: [
        'Clients, plans and conversations open here as tabs.',
        'Klienten, Pläne und Unterhaltungen öffnen sich hier als Tabs.',
      ],
      openClients: ['Open clients', 'Klienten öffnen'],
    },
    placeholder: {
      notImplemented: [
        'This version has no page for this tab.',
        'Diese Version hat keine Seite für diesen Tab.',
      ],
      tabType: ['Tab type:', 'Tab-Typ:'],
    },
  },
} satisfies Words;
