/*
 * Holds the words of the client list as pairs of English and German and registers their type with
 * the catalogue.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  clients: {
    mine: ['My clients', 'Meine Klienten'],
    all: ['All clients', 'Alle Klienten'],
    searchPlaceholder: ['Search', 'Suchen'],
    none: ['No clients yet', 'Noch keine Klienten'],
    noneHint: [
      'Clients appear here as soon as they belong to you.',
      'Hier erscheinen Klienten, sobald sie zu dir gehören.',
    ],
    notFound: ['Nobody found', 'Niemand gefunden'],
    notFoundHint: ['No client matches "{{search}}".', 'Kein Klient passt zu „{{search}}“.'],
  },
} satisfies Words;

/**
 * Interface merging adds this key to those of other word files, so it must be unique among them.
 */
declare module '@/i18n/catalogue' {
  interface WordFiles {
    clientList: typeof words;
  }
}
