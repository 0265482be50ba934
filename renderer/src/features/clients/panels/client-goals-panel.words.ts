/*
 * Holds the English and German texts for goals: the list, the cards with their milestones, the
 * form and the ways a goal can follow its metrics. It also adds its own type to the catalogue's
 * WordFiles, so the declaration at the end belongs to the texts above it.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * With satisfies the object is checked against Words but keeps its exact keys, which typeof words
 * below passes on; a plain type annotation would lose them. For daysLeft, i18next picks the form
 * by count: 1 gives “1 day left”, 3 gives “3 days left”, and 0 also takes the _other form. The
 * German names under goalReducer are in the dative because they complete the label “Folgt”, as in
 * “Folgt: Dem letzten Messwert”; a new entry has to fit that label too.
 */
export const words = {
  clients: {
    goals: {
      addGoal: ['Add goal', 'Ziel hinzufügen'],
      edit: ['Edit goal', 'Ziel bearbeiten'],
      delete: ['Delete goal', 'Ziel löschen'],
      deleteQuestion: ['Delete this goal?', 'Dieses Ziel löschen?'],
      empty: ['No goals yet', 'Noch keine Ziele'],
      emptyHint: [
        'A goal that is linked to a metric keeps itself up to date.',
        'Ein Ziel mit verknüpftem Messwert hält sich selbst aktuell.',
      ],
      editUnavailable: [
        'This goal is no longer available and can’t be saved.',
        'Dieses Ziel ist nicht mehr verfügbar und lässt sich nicht speichern.',
      ],
      consentMissing: [
        'The client doesn’t share the data that this goal follows.',
        'Der Klient teilt die Daten nicht, denen dieses Ziel folgt.',
      ],
      titleRequired: ['Enter a title', 'Gib einen Titel ein'],
      proximity: ['Progress', 'Fortschritt'],
      time: ['Time', 'Zeit'],
      primaryRace: ['Main race', 'Hauptwettkampf'],
      daysLeft_one: ['{{count}} day left', 'Noch {{count}} Tag'],
      daysLeft_other: ['{{count}} days left', 'Noch {{count}} Tage'],
      trio: {
        start: ['Start', 'Start'],
        current: ['Current', 'Aktuell'],
        target: ['Target', 'Ziel'],
      },
      addMilestone: ['Add milestone', 'Meilenstein hinzufügen'],
      add: ['Add', 'Hinzufügen'],
      deleteMilestone: ['Delete milestone', 'Meilenstein löschen'],
      reached: ['Value reached', 'Wert erreicht'],
      markComplete: ['Mark as reached', 'Als erreicht markieren'],
      markIncomplete: ['Mark as not reached', 'Als nicht erreicht markieren'],
      milestoneDescPlaceholder: ['Milestone', 'Meilenstein'],
      targetPlaceholder: ['Target ({{unit}})', 'Ziel ({{unit}})'],
      value: ['value', 'Wert'],
      descBlank: ['Describe the milestone', 'Beschreibe den Meilenstein'],
      form: {
        title: ['Title', 'Titel'],
        kind: ['Type', 'Art'],
        standard: ['Value', 'Wert'],
        race: ['Race', 'Wettkampf'],
        unit: ['Unit', 'Einheit'],
        deadline: ['Deadline', 'Frist'],
        category: ['Category', 'Kategorie'],
        status: ['Status', 'Status'],
        sport: ['Sport', 'Sportart'],
        distance: ['Distance', 'Distanz'],
        targetTime: ['Target time', 'Zielzeit'],
        raceDate: ['Race day', 'Wettkampftag'],
        metrics: ['Linked metrics', 'Verknüpfte Messwerte'],
        linkMetric: ['Link a metric', 'Messwert verknüpfen'],
        unlink: ['Unlink {{name}}', '{{name}} lösen'],
        metricsHint: [
          'The first one fills in the unit and the latest reading.',
          'Der erste trägt Einheit und letzten Wert ein.',
        ],
        reducer: ['Follows', 'Folgt'],
        window: ['Over how many days', 'Über wie viele Tage'],
        allReadings: ['All readings', 'Alle Messwerte'],
        windowInvalid: ['Enter whole days, from 1', 'Gib ganze Tage ab 1 ein'],
        valueRequired: ['Enter a number', 'Gib eine Zahl ein'],
        deadlineRequired: ['Choose a deadline', 'Wähle eine Frist'],
        raceDateRequired: ['Choose the race day', 'Wähle den Wettkampftag'],
        raceSportRequired: ['Choose a sport', 'Wähle eine Sportart'],
        raceTargetTimeInvalid: ['Write it like 3:30', 'Schreib sie wie 3:30'],
      },
    },
  },
  enums: {
    goalReducer: {
      latest: ['The latest reading', 'Dem letzten Messwert'],
      average: ['The average', 'Dem Durchschnitt'],
      sum: ['The sum', 'Der Summe'],
      min: ['The lowest reading', 'Dem niedrigsten Messwert'],
      max: ['The highest reading', 'Dem höchsten Messwert'],
    },
  },
} satisfies Words;

/**
 * Because this module has an import, the block extends the existing catalogue module instead of
 * declaring a new one.
 */
declare module '@/i18n/catalogue' {
  // Interfaces of the same name merge, so this adds one member and leaves the others in place.
  interface WordFiles {
    /**
     * Taken from the object itself, so a key added above is known here without a second list.
     */
    clientGoalsPanel: typeof words;
  }
}
