/*
 * Holds the English and German wording for the session list, the labels of its day exceptions and
 * the log of exercise swaps, as pairs with English first.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `noMatches` and `noSessions` are picked by a key put together at run time in the session list,
 * so a text search for the full key does not find their use. `minutesShort` has no plural forms:
 * i18next falls back to the plain key, and 1 and 45 give “1 min” and “45 min”.
 */
export const words = {
  workouts: {
    sessionsPanel: {
      workoutSession: ['Workout session', 'Trainingseinheit'],
      minutesShort: ['{{count}} min', '{{count}} Min.'],
      skippedOverride: ['Skipped', 'Ausgelassen'],
      replacedOverride: ['Replaced', 'Ersetzt'],
      closeOverrideEditor: ['Close the exception', 'Ausnahme schließen'],
      editOverride: ['Edit the exception', 'Ausnahme bearbeiten'],
      skipReplaceDay: ['Skip or replace this day', 'Diesen Tag auslassen oder ersetzen'],
      search: ['Search sessions', 'Einheiten suchen'],
      noSessions: ['No sessions yet', 'Noch keine Einheiten'],
      noSessionsHint: [
        'Each workout that the client logs appears here. What only a watch recorded is under “Activities”.',
        'Hier erscheint jedes Training, das der Klient einträgt. Was nur eine Uhr aufgezeichnet hat, steht unter „Aktivitäten“.',
      ],
      noMatches: ['No session has this name', 'Keine Einheit heißt so'],
      showMore: ['Show more', 'Mehr anzeigen'],
    },
    swaps: {
      title: ['Exercise swaps', 'Getauschte Übungen'],
      noSwaps: ['No swaps', 'Nichts getauscht'],
      noSwapsDesc: [
        'Exercises replaced during a session appear here.',
        'Übungen, die während einer Einheit ersetzt wurden, erscheinen hier.',
      ],
      swapToAlternative: ['{{from}} swapped for {{to}}', '{{from}} getauscht gegen {{to}}'],
    },
  },
} satisfies Words;
