/*
 * English and German texts for the filter bar and its panel; i18next picks the form of resultCount
 * by its count, so 1 gives “1 exercise” and 0 gives “0 exercises”.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  workouts: {
    filter: {
      searchPlaceholder: ['Search exercises', 'Übungen suchen'],
      label: ['Filter', 'Filter'],
      openPanel: ['Filter exercises', 'Übungen filtern'],
      removeChip: ['Remove filter {{label}}', 'Filter {{label}} entfernen'],
      reset: ['Reset', 'Zurücksetzen'],
      source: ['Source', 'Quelle'],
      resultCount_one: ['{{count}} exercise', '{{count}} Übung'],
      resultCount_other: ['{{count}} exercises', '{{count}} Übungen'],
    },
  },
} satisfies Words;
