/*
 * Holds the English and German texts of the fitness age card, in three sets: the figure with its
 * span and trend, the reasons why there is none, and the explanation below it. They sit under
 * clients.insightsPack, while the components ask for keys from `fitnessAge` on.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The trend shows {{delta}}, but its plural form is chosen by `count`, so the caller has to pass
 * both: a count of 1 with a delta of “-1” reads “-1 year since the first reading”. `edgeLow` and
 * `edgeHigh` are for results at the ends of the scale, where an exact age would claim too much.
 * Placeholder names must stay the same in both languages, as one set of values serves either.
 */
export const words = {
  clients: {
    insightsPack: {
      fitnessAge: {
        title: ['Fitness age', 'Fitnessalter'],
        meta: [
          '{{lo}} to {{hi}} · actual {{chrono}} · from {{source}} {{date}}',
          '{{lo}} bis {{hi}} · kalendarisch {{chrono}} · aus {{source}} {{date}}',
        ],
        trend_one: [
          '{{delta}} year since the first reading',
          '{{delta}} Jahr seit der ersten Messung',
        ],
        trend_other: [
          '{{delta}} years since the first reading',
          '{{delta}} Jahre seit der ersten Messung',
        ],
        edgeLow: ['{{age}} or younger', '{{age}} oder jünger'],
        edgeHigh: ['over {{age}}', 'über {{age}}'],
        emptyNoSource: [
          'There is no recent VO2max reading.',
          'Es liegt keine aktuelle VO2max-Messung vor.',
        ],
        emptyNoBirthDate: [
          'The profile has no date of birth.',
          'Im Profil fehlt das Geburtsdatum.',
        ],
        emptyTooYoung: [
          'The reference table begins at age {{age}}.',
          'Die Referenztabelle beginnt bei {{age}} Jahren.',
        ],
        emptyUnsupportedSex: [
          'There is no reference table for the sex given in the profile.',
          'Für das Geschlecht im Profil gibt es keine Referenztabelle.',
        ],
        infoTitle: ['How it is worked out', 'So wird es berechnet'],
        infoWhat: [
          'The age at which a reference population of the same sex has, on average, this client’s VO2max.',
          'Das Alter, in dem eine Referenzgruppe gleichen Geschlechts im Mittel die VO2max dieses Klienten hat.',
        ],
        infoReference: [
          'Reference: {{name}} ({{year}}, {{country}}, n = {{n}}).',
          'Referenz: {{name}} ({{year}}, {{country}}, n = {{n}}).',
        ],
        infoSpan: [
          'The span covers the ages that fit the reading, given how precise its source is.',
          'Die Spanne umfasst die Alter, die bei der Genauigkeit der Quelle zur Messung passen.',
        ],
        infoComparison: [
          'According to {{name}}, the same reading gives {{age}}.',
          'Nach {{name}} ergibt dieselbe Messung {{age}}.',
        ],
      },
    },
  },
} satisfies Words;
