import type { Words } from '@/i18n/catalogue';

export const words = {
  clientPicker: {
    search: ['Search clients', 'Klienten suchen'],
    more: ['{{more}} more, type to narrow the list', '{{more}} weitere, zum Eingrenzen tippen'],
  },
} satisfies Words;

declare module '@/i18n/catalogue' {
  interface WordFiles {
    clientPicker: typeof words;
  }
}
