/*
 * Supplies the English and German texts for crediting activity to a calorie target and for showing
 * the energy recorded on a day.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The keys under `mode` are the stored mode values, since the row builds its label key from the
 * value; a new mode needs an entry of the same name. `formula` is for a plan with a base target,
 * as in "6,000 kcal + 50% of 400 kcal = 6,200 kcal", and `creditOnly` for one without.
 */
export const words = {
  nutrition: {
    activityAllowance: {
      title: ['Activity', 'Aktivität'],
      mode: {
        off: ['Not credited', 'Nicht anrechnen'],
        add_active: ['Add to target', 'Auf Ziel anrechnen'],
      },
      percent: ['Share that is credited', 'Angerechneter Anteil'],
      unchanged: [
        'Recorded activity leaves the daily target as it is.',
        'Aufgezeichnete Aktivität ändert das Tagesziel nicht.',
      ],
      formula: [
        '{{base}} kcal + {{percent}}% of {{active}} kcal = {{target}} kcal',
        '{{base}} kcal + {{percent}} % von {{active}} kcal = {{target}} kcal',
      ],
      creditOnly: [
        '{{percent}}% of {{active}} kcal = +{{credit}} kcal',
        '{{percent}} % von {{active}} kcal = +{{credit}} kcal',
      ],
      example: ['Example', 'Beispiel'],
    },
  },
  activityEnergy: {
    date: ['Activity on', 'Aktivität am'],
    recorded: ['{{date}}: {{kcal}} kcal recorded', '{{date}}: {{kcal}} kcal aufgezeichnet'],
    none: ['{{date}}: nothing recorded', '{{date}}: nichts aufgezeichnet'],
    notShared: [
      'The client doesn’t share their activity.',
      'Der Klient teilt seine Aktivität nicht.',
    ],
    loadFailed: [
      'The recorded activity could not be loaded.',
      'Die aufgezeichnete Aktivität konnte nicht geladen werden.',
    ],
    planLink: ['Activity and calorie target', 'Aktivität und Kalorienziel'],
    noPlan: [
      'This contract has no active nutrition plan.',
      'Dieser Vertrag hat keinen aktiven Ernährungsplan.',
    ],
  },
} satisfies Words;
