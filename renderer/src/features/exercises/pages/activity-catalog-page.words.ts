/*
 * Holds the texts of the activity catalogue page as pairs of English and German, nested by the key
 * under which the page looks them up.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The endings _one and _other are the plural forms that i18next picks by count, so the page asks
 * for "count" alone. The names in double braces must match the values the page passes.
 */
export const words = {
  workouts: {
    activityCatalog: {
      title: ['Activity catalogue', 'Aktivitätenkatalog'],
      subtitle: [
        'Every activity that a workout can hold, and what you can prescribe for it',
        'Alle Aktivitäten für ein Training und was du dafür vorgeben kannst',
      ],
      count_one: ['{{count}} activity', '{{count}} Aktivität'],
      count_other: ['{{count}} activities', '{{count}} Aktivitäten'],
    },
    activity: {
      searchTypes: ['Search activities', 'Aktivitäten suchen'],
      tracksMetrics: ['Tracks {{metrics}}', 'Erfasst {{metrics}}'],
      noTypesFound: ['No activities found', 'Keine Aktivitäten gefunden'],
      noTypesFoundDesc: [
        'Try another name, in English or German.',
        'Versuche einen anderen Namen, auf Deutsch oder Englisch.',
      ],
    },
  },
} satisfies Words;
