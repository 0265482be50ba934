/*
 * Holds the English and German wording that the cards of the pack share: the refusal and error
 * states, the nightly badge, day counts, weekdays, column headings and the consent notices.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `Card` looks up its badge with the value of its `source` prop, so the key `rollup` must stay
 * equal to that value. Weekdays are numbered from 1 for Monday to 7 for Sunday; a cell with
 * weekday 7 belongs to “Sun”. Under `consent`, `vitalsDesc` lists the withheld categories through
 * a placeholder, whereas `unnamedDesc` works without any names. The sleep and body texts name
 * their category outright and need no values. `days` and `samplesN` are asked for without a suffix
 * and need a `count` to pick the form.
 */
export const words = {
  clients: {
    insightsPack: {
      forbiddenTitle: ['No access to these insights', 'Kein Zugriff auf diese Einblicke'],
      forbiddenDesc: [
        'This client is not assigned to the signed-in trainer.',
        'Dieser Klient ist dem angemeldeten Trainer nicht zugewiesen.',
      ],
      errorTitle: [
        'The insights could not be loaded',
        'Die Einblicke konnten nicht geladen werden',
      ],
      rollup: ['nightly', 'nächtlich'],
      rollupHint: ['Computed by the server every night', 'Wird jede Nacht vom Server berechnet'],
      days_one: ['{{count}} day', '{{count}} Tag'],
      days_other: ['{{count}} days', '{{count}} Tage'],
      weekday: {
        1: ['Mon', 'Mo'],
        2: ['Tue', 'Di'],
        3: ['Wed', 'Mi'],
        4: ['Thu', 'Do'],
        5: ['Fri', 'Fr'],
        6: ['Sat', 'Sa'],
        7: ['Sun', 'So'],
      },
      col: {
        bucket: ['When', 'Wann'],
        day: ['Day', 'Tag'],
        delta: ['Diff.', 'Diff.'],
        drift: ['Drift', 'Abweichung'],
        exercise: ['Exercise', 'Übung'],
        group: ['Muscle group', 'Muskelgruppe'],
        inBand: ['In band', 'Im Band'],
        metric: ['Metric', 'Messwert'],
        samples: ['Count', 'Anzahl'],
        samplesN_one: ['{{count}} set', '{{count}} Satz'],
        samplesN_other: ['{{count}} sets', '{{count}} Sätze'],
        sets: ['Sets', 'Sätze'],
        week: ['Week', 'Woche'],
      },
      consent: {
        vitalsTitle: ['Not shared', 'Nicht freigegeben'],
        vitalsDesc: [
          'The client has not shared: {{categories}}.',
          'Der Klient hat nicht freigegeben: {{categories}}.',
        ],
        unnamedDesc: [
          'The client has not shared this data.',
          'Der Klient hat diese Daten nicht freigegeben.',
        ],
        sleepTitle: ['Sleep data not shared', 'Schlafdaten nicht freigegeben'],
        sleepDesc: [
          'The client has not shared the category Sleep.',
          'Der Klient hat die Kategorie Schlaf nicht freigegeben.',
        ],
        bodyTitle: ['Body data not shared', 'Körperdaten nicht freigegeben'],
        bodyDesc: [
          'The client has not shared the category Body.',
          'Der Klient hat die Kategorie Körper nicht freigegeben.',
        ],
      },
    },
  },
} satisfies Words;
