import type { Words } from '@/i18n/catalogue';

export const words = {
  clientPicker: {
    search: ['Search clients', 'Klienten suchen'],
    more_one: [
      '{{count}} more, type to narrow the list',
      '{{count}} weiterer, zum Eingrenzen tippen',
    ],
    more_other: [
      '{{count}} more, type to narrow the list',
      '{{count}} weitere, zum Eingrenzen tippen',
    ],
  },
} satisfies Words;
