/*
 * Supplies the English and German wording for sleep rows, nested under
 * `clients.insightsPack.schlaf`. Each leaf is a pair with English first and German second, so a
 * swapped pair would show the wrong language without breaking the types. Names in double braces
 * are filled in at lookup and must be spelled the same in both halves.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The endings `_one` and `_other` are i18next's plural forms, picked by `count`: 1 gives "noch 1
 * Nacht", 3 gives "noch 3 Nächte". The dative forms exist because "gegenüber" governs that case:
 * `debtBasis` has to read "gegenüber dem Schlafziel", which the bare label `refGoal` can't
 * provide.
 */
export const words = {
  clients: {
    insightsPack: {
      schlaf: {
        row: {
          duration: ['Sleep duration', 'Schlafdauer'],
          consistency: ['Bedtime consistency', 'Regelmäßigkeit der Schlafenszeit'],
          efficiency: ['Sleep efficiency', 'Schlafeffizienz'],
        },
        calibrating_one: ['{{count}} more night', 'noch {{count}} Nacht'],
        calibrating_other: ['{{count}} more nights', 'noch {{count}} Nächte'],
        spread: ['±{{minutes}} min', '±{{minutes}} min'],
        basis: {
          duration: ['{{reference}}: {{value}}', '{{reference}}: {{value}}'],
          consistency: [
            'Usually around {{clock}} · {{used}} of {{window}} nights',
            'Meist gegen {{clock}} · {{used}} von {{window}} Nächten',
          ],
          efficiency: [
            'Time asleep as a share of time in bed',
            'Anteil des Schlafs an der Zeit im Bett',
          ],
        },
        refGoal: ['Sleep goal', 'Schlafziel'],
        refMedian: ['Own median', 'Eigener Median'],
        state: {
          above: ['higher than usual', 'höher als gewohnt'],
          inside: ['as usual', 'wie gewohnt'],
          below: ['lower than usual', 'niedriger als gewohnt'],
        },
        rowAria: ['{{name}} as a bar', '{{name}} als Balken'],
        debtTitle: ['Sleep debt', 'Schlafdefizit'],
        debtNone: ['No shortfall', 'Kein Fehlbetrag'],
        debtValue: ['{{amount}} in {{nights}} nights', '{{amount}} in {{nights}} Nächten'],
        debtBasis: [
          'Only shortfalls against {{reference}} are summed · {{measured}} of {{nights}} nights measured',
          'Summiert werden nur Fehlbeträge gegenüber {{reference}} · {{measured}} von {{nights}} Nächten gemessen',
        ],
        refGoalDative: ['the sleep goal', 'dem Schlafziel'],
        refMedianDative: ['the 28-night median', 'dem 28-Nächte-Median'],
      },
    },
  },
} satisfies Words;
