/*
 * Holds the English and German texts of the pillar row, English first in each pair. The recovery
 * failure names two pillars because one read feeds both tiles, and the row text is the section's
 * label for screen readers.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  clients: {
    insightsPack: {
      pillar: {
        row: ['Recovery, load and consistency', 'Erholung, Belastung und Beständigkeit'],
        recoveryFailed: [
          'Recovery and daily strain could not be loaded',
          'Erholung und Tagesbelastung konnten nicht geladen werden',
        ],
        consistencyFailed: [
          'Consistency could not be computed',
          'Die Beständigkeit konnte nicht berechnet werden',
        ],
        vsPrevious: {
          above: ['higher than before', 'höher als davor'],
          below: ['lower than before', 'niedriger als davor'],
          same: ['as before', 'wie davor'],
        },
      },
    },
  },
} satisfies Words;
