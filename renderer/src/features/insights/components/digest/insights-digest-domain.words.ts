/*
 * Holds the English and German texts of the digest cards: `digest` for intake and records,
 * `correlations` for the connections between metrics. The components ask for keys such as
 * digest.recordsTitle, without the two outer levels, so both branches have to stay under
 * clients.insightsPack. Several keys are put together while rendering, from the sign and lag of a
 * correlation or from a code in the row. A search for the full key therefore does not find every
 * use.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Keys ending in _one and _other are the plural forms of i18next, chosen by `count`; the code asks
 * for `trailing` without the ending. `sharedDays` has one form that serves for every count. Under
 * `higher` and `lower` the three names must match the WORDINGS list of the correlation card: a
 * negative coefficient with a lag of 2 reads lower.twoDays, “{{b}} was lower two days later”. The
 * placeholders {{window}}, {{overlap}} and {{rho}} are filled from one shared object, so a text
 * may use whichever of them it needs.
 */
export const words = {
  clients: {
    insightsPack: {
      digest: {
        adherenceTitle: ['Intake against target', 'Zufuhr gegenüber Ziel'],
        noAdherence: ['No logged days yet.', 'Noch keine erfassten Tage.'],
        trailing_one: ['{{from}} to {{to}} · {{count}} day', '{{from}} bis {{to}} · {{count}} Tag'],
        trailing_other: [
          '{{from}} to {{to}} · {{count}} days',
          '{{from}} bis {{to}} · {{count}} Tage',
        ],
        avgPctKcal: ['Calories, mean', 'Kalorien im Mittel'],
        avgPctProtein: ['Protein, mean', 'Protein im Mittel'],
        pctKcal: ['% kcal', '% kcal'],
        sparkLabel_one: [
          'Calories against target on {{count}} day',
          'Kalorien gegenüber Ziel an {{count}} Tag',
        ],
        sparkLabel_other: [
          'Calories against target on {{count}} days',
          'Kalorien gegenüber Ziel an {{count}} Tagen',
        ],
        targetKcal: ['Target', 'Ziel'],
        actualKcal: ['kcal', 'kcal'],
        targetProtein: ['Target', 'Ziel'],
        actualProtein: ['Protein g', 'Protein g'],
        pctProtein: ['% protein', '% Protein'],
        recordsTitle: ['Recent records', 'Neueste Rekorde'],
        recordsHint: ['by exercise', 'je Übung'],
        machineRecordsTitle: ['Records on machines', 'Rekorde an Geräten'],
        machineRecordsHint: [
          'comparable only on the same machine',
          'nur am selben Gerät vergleichbar',
        ],
        noMachineRecords: ['No records on machines yet.', 'Noch keine Rekorde an Geräten.'],
      },
      correlations: {
        title: ['Connections', 'Zusammenhänge'],
        noCause: ['A connection, not a cause.', 'Zusammenhang, keine Ursache.'],
        higher: {
          sameDay: [
            'On days with more {{a}}, {{b}} was also higher.',
            'War „{{a}}“ höher, war auch „{{b}}“ höher.',
          ],
          nextDay: [
            'On days with more {{a}}, {{b}} was higher the next day.',
            'War „{{a}}“ höher, war „{{b}}“ am Folgetag höher.',
          ],
          twoDays: [
            'On days with more {{a}}, {{b}} was higher two days later.',
            'War „{{a}}“ höher, war „{{b}}“ zwei Tage später höher.',
          ],
        },
        lower: {
          sameDay: [
            'On days with more {{a}}, {{b}} was lower.',
            'War „{{a}}“ höher, war „{{b}}“ niedriger.',
          ],
          nextDay: [
            'On days with more {{a}}, {{b}} was lower the next day.',
            'War „{{a}}“ höher, war „{{b}}“ am Folgetag niedriger.',
          ],
          twoDays: [
            'On days with more {{a}}, {{b}} was lower two days later.',
            'War „{{a}}“ höher, war „{{b}}“ zwei Tage später niedriger.',
          ],
        },
        sharedDays: ['{{count}} shared days', '{{count}} gemeinsame Tage'],
        lag_one: ['{{count}} day later', '{{count}} Tag später'],
        lag_other: ['{{count}} days later', '{{count}} Tage später'],
        confidence: {
          high: ['high confidence', 'hohe Konfidenz'],
          medium: ['medium confidence', 'mittlere Konfidenz'],
        },
        stability: {
          stable: ['stable', 'stabil'],
          new: ['new', 'neu'],
          changing: ['changing', 'wechselnd'],
        },
        current: ['This period', 'Dieser Zeitraum'],
        previous: ['Period before', 'Zeitraum davor'],
        method: [
          'Two daily values are compared over the last {{window}} days; the period before is shown beside it.',
          'Verglichen werden zwei Tageswerte über die letzten {{window}} Tage; der Zeitraum davor steht daneben.',
        ],
        waiting: ['Not yet {{overlap}} shared days.', 'Noch keine {{overlap}} gemeinsamen Tage.'],
        none: ['No connection found.', 'Kein Zusammenhang gefunden.'],
        rule: [
          '{{window}} days in a row are examined. A connection shows from {{overlap}} shared days and a coefficient of ±{{rho}}.',
          'Geprüft werden {{window}} Tage am Stück. Ein Zusammenhang erscheint ab {{overlap}} gemeinsamen Tagen und einem Koeffizienten von ±{{rho}}.',
        ],
        withheld: ['Some connections are withheld.', 'Einige Zusammenhänge sind zurückgehalten.'],
      },
    },
  },
} satisfies Words;
