/*
 * Holds the English and German wording for a client's planned activities and for recordings not
 * tied to one. Each leaf is a pair with the English text first and the German second, so swapping
 * the two would swap the languages. The nesting gives the lookup path, such as
 * `workouts.clientActivities.open`.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `satisfies Words` checks the shape but keeps the exact keys in the type. `_one` and `_other` are
 * i18next plural endings: `intervalCount` with a count of 1 gives “1 interval”, with 3 “3
 * intervals”. Placeholders such as `{{done}}` need the same name in both languages, or one of them
 * loses its value.
 */
export const words = {
  workouts: {
    activity: {
      steadyState: ['Steady effort', 'Gleichmäßig'],
      intervalCount_one: ['{{count}} interval', '{{count}} Intervall'],
      intervalCount_other: ['{{count}} intervals', '{{count}} Intervalle'],
    },
    clientActivities: {
      loadFailed: ['The activities could not be loaded', 'Die Aktivitäten ließen sich nicht laden'],
      fulfilledCount: [
        'Planned activities done at least once: {{done}} of {{total}}',
        'Geplante Aktivitäten mindestens einmal erledigt: {{done}} von {{total}}',
      ],
      consentWithheld: [
        'The client doesn’t share recordings. Planned activities that appear only in them count as not done.',
        'Der Klient teilt keine Aufzeichnungen. Geplante Aktivitäten, die nur darin stehen, gelten als nicht erledigt.',
      ],
      consentUnknown: [
        'It isn’t known whether the client shares recordings.',
        'Ob der Klient Aufzeichnungen teilt, ist nicht bekannt.',
      ],
      plannedHeading: ['Planned', 'Geplant'],
      noPlanned: ['No planned activities', 'Keine geplanten Aktivitäten'],
      noPlannedDesc: [
        'Activities that you add to a workout plan appear here.',
        'Aktivitäten aus den Trainingsplänen erscheinen hier.',
      ],
      unassignedHeading: ['Other recordings', 'Weitere Aufzeichnungen'],
      unassignedHint: [
        'Recorded recently, and not linked to a planned activity.',
        'Kürzlich aufgezeichnet und keiner geplanten Aktivität zugeordnet.',
      ],
      recordedAs: ['recorded as {{type}}', 'aufgezeichnet als {{type}}'],
      linkedToSession: ['part of a session', 'Teil einer Einheit'],
      open: ['Open', 'Offen'],
      fulfilment: {
        manual: ['Logged', 'Eingetragen'],
        imported: ['Recorded', 'Aufgezeichnet'],
        ticked: ['Ticked off', 'Abgehakt'],
      },
      unknownType: ['Unknown activity', 'Unbekannte Aktivität'],
      sessionOnly: ['In a session', 'In einer Einheit'],
      unassigned: ['Unassigned', 'Nicht zugeordnet'],
    },
  },
} satisfies Words;
