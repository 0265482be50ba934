/*
 * Holds the English and German wording of the behaviour cards: hints, names of behaviours and
 * targets, whole sentences, and the notes on how many days a comparison still lacks.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `inSentence` and `family` differ in German because the first has to fit after “mit”: “mit
 * Training” inside a sentence, but “Trainiert” as a name standing alone. The two target sentences
 * spell out their target, while `generic` takes it as `{{target}}`, so a new placeholder has to be
 * supplied for each wording that uses it. The `needs` texts have plural forms chosen by `count`: 2
 * days with the behaviour read “noch 2 Tage damit”, and 1 day without reads “noch 1 Tag ohne”.
 */
export const words = {
  clients: {
    insightsPack: {
      behaviour: {
        hint: [
          'days with a behaviour against days without',
          'Tage mit einem Verhalten gegenüber Tagen ohne',
        ],
        empty: [
          'No behaviours to compare have been recorded yet.',
          'Noch kein Verhalten für einen Vergleich erfasst.',
        ],
        new: ['new', 'neu'],
        inSentence: {
          workout: ['Trained', 'Training'],
          supplement_any: ['Supplement taken', 'Supplementen'],
        },
        family: {
          workout: ['Trained', 'Trainiert'],
          supplement_any: ['Supplement taken', 'Supplement genommen'],
        },
        target: {
          recovery_score: ['Recovery', 'Erholung'],
          rpe_gap: ['RPE gap', 'RPE-Lücke'],
        },
        unit: {
          rpe: ['RPE', 'RPE'],
        },
        sentence: {
          recovery_score: [
            'On {{days}} days with “{{name}}”, recovery the next morning averaged {{with}}; on the other days {{without}}.',
            'An {{days}} Tagen mit {{name}} lag die Erholung am nächsten Morgen im Mittel bei {{with}}, an den übrigen bei {{without}}.',
          ],
          rpe_gap: [
            'On {{days}} days with “{{name}}”, the RPE gap of the next session averaged {{with}}; on the other days {{without}}.',
            'An {{days}} Tagen mit {{name}} lag die RPE-Lücke der nächsten Einheit im Mittel bei {{with}}, an den übrigen bei {{without}}.',
          ],
          generic: [
            'On {{days}} days with “{{name}}”, {{target}} averaged {{with}}; on the other days {{without}}.',
            'An {{days}} Tagen mit {{name}} lag {{target}} im Mittel bei {{with}}, an den übrigen bei {{without}}.',
          ],
        },
        needsWith_one: ['{{count}} more day with it', 'noch {{count}} Tag damit'],
        needsWith_other: ['{{count}} more days with it', 'noch {{count}} Tage damit'],
        needsWithout_one: ['{{count}} more day without', 'noch {{count}} Tag ohne'],
        needsWithout_other: ['{{count}} more days without', 'noch {{count}} Tage ohne'],
      },
    },
  },
} satisfies Words;
