/*
 * Holds the texts for a conflict between typed and stored text, each as a pair of English and
 * German.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `satisfies` checks the shape and still keeps the exact keys in the type.
 */
export const words = {
  overtaken: {
    notice: [
      'This was changed elsewhere while you were typing. Stored now:',
      'Das wurde anderswo geändert, während du geschrieben hast. Jetzt gespeichert:',
    ],
    emptied: ['(empty)', '(leer)'],
    keepOwn: ['Replace it with mine', 'Durch meine Fassung ersetzen'],
    takeStored: ['Drop mine', 'Meine Fassung verwerfen'],
    undecided: [
      'This was also changed elsewhere. Choose first which version to keep.',
      'Das wurde auch anderswo geändert. Wähle erst, welche Fassung bleibt.',
    ],
  },
} satisfies Words;
