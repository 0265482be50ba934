/*
 * English and German texts for the plan lists, the plan rows, the assignment form and the copy
 * dialog, plus the names of four nutrients. Components reach them by dotted key, and several of
 * those keys are put together at run time. A search for the full key therefore doesn't find every
 * use, and renaming an entry can break a text without the entry looking used.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Each leaf is a pair, English first and German second, and `satisfies` checks that shape while
 * keeping the exact keys in the type. Keys built from values include `all` plus a plan family, the
 * four statuses, and the help texts chosen for an empty list. Placeholders in double braces must
 * have the same names in both languages. The endings `_one` and `_other` are i18next's plural
 * forms: callers ask for `workoutsCount` with a `count`, and 1 takes the first. `notRunningHelp`
 * receives the translated list name as `list`, so its wording follows the `all…` entries.
 */
export const words = {
  clients: {
    planList: {
      allWorkout: ['All workout plans', 'Alle Trainingspläne'],
      allNutrition: ['All nutrition plans', 'Alle Ernährungspläne'],
      allSupplement: ['All supplement plans', 'Alle Supplementpläne'],
      assign: ['Assign plan', 'Plan zuweisen'],
      planName: ['Plan name', 'Name des Plans'],
      planDescriptionPlaceholder: ['What the plan is for', 'Wofür der Plan gedacht ist'],
      submit: {
        template: ['Assign', 'Zuweisen'],
        create: ['Create plan', 'Plan erstellen'],
        copy: ['Copy plan', 'Plan kopieren'],
      },
      copyFrom: ['Copy from', 'Kopieren von'],
      searchForClient: ['Search for a client', 'Klienten suchen'],
      planToCopy: ['Plan to copy', 'Zu kopierender Plan'],
      noPlans: ['This client has no plans.', 'Dieser Klient hat keine Pläne.'],
      empty: ['No current or upcoming plan', 'Kein aktueller oder kommender Plan'],
      emptyHelp: [
        'Assign a template, start a blank plan or copy one from another client.',
        'Weise eine Vorlage zu, beginne einen leeren Plan oder kopiere den eines anderen Klienten.',
      ],
      searchHelp: [
        'Try another search or another status.',
        'Versuche eine andere Suche oder einen anderen Status.',
      ],
      longPast: [
        'This day is long past. Is the year right?',
        'Dieser Tag ist lange vorbei. Stimmt das Jahr?',
      ],
      notRunningHelp: [
        '“{{name}}” isn’t running. You find it under “{{list}}”.',
        '„{{name}}“ läuft nicht. Du findest den Plan unter „{{list}}“.',
      ],
      // Also of a plan that was switched off and may be switched on again.
      noEnd: ['No end date', 'Kein Enddatum'],
      phase: ['Phase', 'Phase'],
      openInTab: ['Open in a tab', 'In einem Tab öffnen'],
      delete: ['Delete plan', 'Plan löschen'],
      usedByExceptions: [
        'Day exceptions still use this plan ({{days}}). Change them first.',
        'Tagesausnahmen nutzen diesen Plan noch ({{days}}). Ändere sie zuerst.',
      ],
      exceptionsStay: [
        'These days keep their own sets: {{days}}',
        'Diese Tage behalten ihre eigenen Sätze: {{days}}',
      ],
      exceptionsNotMoved: [
        'Changes to single days did not move along: {{days}}',
        'Änderungen an einzelnen Tagen sind nicht mitgewandert: {{days}}',
      ],
      goesOn: ['Goes on beside it: {{names}}', 'Läuft daneben weiter: {{names}}'],
      lastDaysStay: [
        'Still ends on the same day: {{names}}',
        'Endet weiterhin am selben Tag: {{names}}',
      ],
      overview: ['Back to the overview', 'Zurück zur Übersicht'],
      statusFilter: ['Status', 'Status'],
      allStatus: ['Any status', 'Jeder Status'],
      current: ['Current', 'Aktuell'],
      upcoming: ['Upcoming', 'Geplant'],
      inactive: ['Inactive', 'Inaktiv'],
      past: ['Past', 'Vergangen'],
      openPlanKeptVisible: [
        'The open plan stays visible although it isn’t part of this list.',
        'Der geöffnete Plan bleibt sichtbar, obwohl er nicht in diese Liste gehört.',
      ],
      summaryUnavailable: ['Summary unavailable', 'Zusammenfassung nicht verfügbar'],
      workoutsCount_one: ['{{count}} workout', '{{count}} Training'],
      workoutsCount_other: ['{{count}} workouts', '{{count}} Trainings'],
      more_one: ['and {{count}} more', 'und {{count}} weiteres'],
      more_other: ['and {{count}} more', 'und {{count}} weitere'],
      neverDue: [
        'Ends before the plan begins: {{names}}',
        'Endet, bevor der Plan beginnt: {{names}}',
      ],
      supplementsCount_one: ['{{count}} supplement', '{{count}} Supplement'],
      supplementsCount_other: ['{{count}} supplements', '{{count}} Supplemente'],
      targetsFor: ['The plan’s targets for {{date}}', 'Tagesziele des Plans für {{date}}'],
      noTargets: ['No targets', 'Keine Tagesziele'],
    },
  },
  dayTemplates: {
    calories: ['Calories', 'Kalorien'],
    protein: ['Protein', 'Protein'],
    carbs: ['Carbs', 'Kohlenhydrate'],
    fat: ['Fat', 'Fett'],
  },
} satisfies Words;
