/*
 * Holds the English and German texts of the consistency pillar, English first in each pair.
 * Components reach them by key path and fill the words in double braces, so keys and placeholder
 * names have to match the calls.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The groups axis, caption and noBasis share one set of keys, because an axis row builds all three
 * lookups from the same axis key. An axis added to one group only would leave the others without a
 * text. The plural ending of points is picked by count while the text prints value, so a caller
 * has to pass both. The number of axes is written out in weightOfAll and axesTitle, whereas the
 * weight beside it is summed from the payload; a change in the number of axes therefore means
 * editing these texts by hand.
 */
export const words = {
  clients: {
    insightsPack: {
      riverezu: {
        needsDays: ['Window from {{count}} days', 'Fenster ab {{count}} Tagen'],
        noData: ['Nothing recorded yet', 'Noch nichts erfasst'],
        noPrevious: ['no earlier data', 'keine früheren Daten'],
        previous: ['Previous period', 'Vorperiode'],
        weightUsed: ['Weight used', 'Berücksichtigtes Gewicht'],
        weightOfAll: ['of {{value}} with all four axes', 'von {{value}} bei allen vier Achsen'],
        grace: [
          'New client: during the {{count}} days of grace, a low score raises no alert.',
          'Neuer Klient: In der Gnadenfrist von {{count}} Tagen löst ein niedriger Wert keinen Hinweis aus.',
        ],
        axesTitle: ['The four axes', 'Die vier Achsen'],
        axis: {
          training: ['Training', 'Training'],
          erfassung: ['Logging', 'Erfassung'],
          ziele: ['Goals', 'Ziele'],
          supplemente: ['Supplements', 'Supplemente'],
        },
        pair: ['{{done}} of {{total}}', '{{done}} von {{total}}'],
        points_one: ['{{value}} point', '{{value}} Punkt'],
        points_other: ['{{value}} points', '{{value}} Punkte'],
        weight: ['Weight {{value}}', 'Gewicht {{value}}'],
        trackAria: ['Share of {{name}}', 'Anteil {{name}}'],
        caption: {
          training: ['days with a session of planned days', 'Tage mit Einheit von geplanten Tagen'],
          // The food diary doesn't count.
          erfassung: [
            'days with a measurement entered by the client',
            'Tage mit eigenem Eintrag bei den Messwerten',
          ],
          ziele: ['goals reached of goals set', 'erreichte von gesetzten Zielen'],
          supplemente: ['doses taken of doses planned', 'genommene von geplanten Dosen'],
        },
        noBasis: {
          training: ['no training planned', 'kein Training geplant'],
          erfassung: ['no day to count yet', 'noch kein Tag zu zählen'],
          ziele: ['no goals set', 'keine Ziele gesetzt'],
          supplemente: ['no doses planned', 'keine Einnahmen geplant'],
        },
        denominatorNote: [
          'Training counts against the planned days of the training plan. A day counts once, even under two plans.',
          'Training zählt gegen die geplanten Tage des Trainingsplans. Ein Tag zählt einmal, auch bei zwei Plänen.',
        ],
        weeksTitle: ['Consistency per week', 'Beständigkeit je Woche'],
        scoredDays: ['Days', 'Tage'],
        score: ['Score', 'Wert'],
      },
    },
  },
} satisfies Words;
