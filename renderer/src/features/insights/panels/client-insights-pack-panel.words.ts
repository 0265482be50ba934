/*
 * Holds the names of the insights tabs as pairs of English and German. The keys under tab must
 * match the ids in PACK_DOMAINS, from which the panel builds its text keys.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  clients: {
    insightsPack: {
      tabs: ['Areas of the insights', 'Bereiche der Einblicke'],
      tab: {
        training: ['Training', 'Training'],
        nutrition: ['Nutrition', 'Ernährung'],
        adherence: ['Dose timing', 'Einnahme'],
        cross: ['Patterns', 'Muster'],
        belastung: ['Load', 'Belastung'],
        riverezu: ['Consistency', 'Beständigkeit'],
        erholung: ['Recovery', 'Erholung'],
        behaviour: ['Behaviour', 'Verhalten'],
        digest: ['Digest', 'Überblick'],
      },
    },
  },
} satisfies Words;
