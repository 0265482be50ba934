/*
 * Holds the wording of the goal breakdown, its summary section and the timeline, each entry as a
 * pair of English and German. The code reaches an entry by its path, such as
 * 'analytics.goalsRollup.columnRate', and i18next fills the placeholders in double braces. The
 * declaration at the end makes the same object known to the types of the catalogue.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Several paths are put together at run time, so a search for the full path doesn't find their
 * use: the page joins the prefix with the names in its TEXTS, and groupByDate does so with the
 * group names. A renamed entry has to be changed there too. Placeholders must have the same names
 * in both languages and in the call. The endings `_one` and `_other` are chosen by i18next from
 * `count`, while callers name the entry without them: 'minutesAgo' with a count of 1 gives '1
 * minute ago'. `satisfies` checks the shape and still keeps the exact keys for the declaration
 * below.
 */
export const words = {
  analytics: {
    goalsRollup: {
      goalCompletion: ['Goal completion', 'Zielerreichung'],
      viewFullBreakdown: ['View breakdown', 'Aufschlüsseln'],
      timeline: ['Open timeline', 'Verlauf öffnen'],
      openTimelineForScope: ['Open timeline', 'Verlauf öffnen'],
      downloadCsv: ['Save as CSV', 'Als CSV speichern'],
      groupBy: ['Group by', 'Gruppieren nach'],
      toggleByManager: ['By manager', 'Nach Manager'],
      toggleByTrainer: ['By trainer', 'Nach Trainer'],
      filters: {
        all: ['All categories', 'Alle Kategorien'],
      },
      kpiTotalGoals: ['Total goals', 'Ziele gesamt'],
      kpiCompletionRate: ['Completion rate', 'Erfolgsquote'],
      kpiAtRisk: ['At risk', 'Gefährdet'],
      kpiCompletedInPeriod: ['Completed in period', 'Im Zeitraum erreicht'],
      top5ByCompletionRate: ['Top 5 by completion rate', 'Top 5 nach Erfolgsquote'],
      tabTitleByManager: ['Goals by manager', 'Ziele nach Manager'],
      tabTitleByTrainer: ['Goals by trainer', 'Ziele nach Trainer'],
      tabTitleByClient: ['Goals by client', 'Ziele nach Klient'],
      tabTitleTrainersScoped: ['Trainers of {{name}}', 'Trainer von {{name}}'],
      tabTitleClientsScoped: ['Clients of {{name}}', 'Klienten von {{name}}'],
      timelineTabTitle: ['Completed goals', 'Erreichte Ziele'],
      columnManager: ['Manager', 'Manager'],
      columnTrainer: ['Trainer', 'Trainer'],
      columnClient: ['Client', 'Klient'],
      columnTotal: ['Total', 'Gesamt'],
      columnActive: ['Active', 'Aktiv'],
      columnCompleted: ['Completed', 'Erreicht'],
      columnInPeriod: ['In period', 'Im Zeitraum'],
      columnRate: ['Rate', 'Quote'],
      columnAtRisk: ['At risk', 'Gefährdet'],
      withoutManager: [
        'Goals of clients whose trainer has no manager: {{count}}',
        'Ziele von Klienten, deren Trainer keinen Manager hat: {{count}}',
      ],
      withoutTrainer: [
        'Goals of clients without a trainer: {{count}}',
        'Ziele von Klienten ohne Trainer: {{count}}',
      ],
      emptySectionTitle: ['No goals in this view', 'Keine Ziele in dieser Ansicht'],
      emptyNoGoalsMatchDesc: [
        'The goals of clients are counted here if they match the filters.',
        'Hier zählen die Ziele der Klienten, die zu den Filtern passen.',
      ],
      emptyManagerTitle: ['No manager has goals here', 'Kein Manager hat hier Ziele'],
      emptyTrainerTitle: ['No trainer has goals here', 'Kein Trainer hat hier Ziele'],
      emptyTrainerDesc: [
        'Trainers are listed once a goal of their clients matches the filters.',
        'Trainer erscheinen, sobald ein Ziel ihrer Klienten zu den Filtern passt.',
      ],
      emptyClientTitle: ['No client has goals here', 'Kein Klient hat hier Ziele'],
      emptyClientDesc: [
        'Clients are listed once one of their goals matches the filters.',
        'Klienten erscheinen, sobald eines ihrer Ziele zu den Filtern passt.',
      ],
    },
    goalsTimeline: {
      breadcrumb: ['Completed goals', 'Erreichte Ziele'],
      breadcrumbScoped: ['Completed goals · {{name}}', 'Erreichte Ziele · {{name}}'],
      errorLoadTimeline: [
        'The timeline could not be loaded: {{message}}',
        'Der Verlauf konnte nicht geladen werden: {{message}}',
      ],
      emptyTitle: ['No completed goals', 'Keine erreichten Ziele'],
      emptyDesc: [
        'Goals that are completed in the chosen period appear here.',
        'Hier erscheinen Ziele, die im gewählten Zeitraum erreicht wurden.',
      ],
      loadOlder: ['Load older', 'Ältere laden'],
      markedCompleteBy: ['Marked complete by {{name}}', 'Als erreicht markiert von {{name}}'],
      groupToday: ['Today', 'Heute'],
      groupYesterday: ['Yesterday', 'Gestern'],
      groupThisWeek: ['This week', 'Diese Woche'],
      justNow: ['just now', 'gerade eben'],
      minutesAgo_one: ['{{count}} minute ago', 'vor {{count}} Minute'],
      minutesAgo_other: ['{{count}} minutes ago', 'vor {{count}} Minuten'],
      hoursAgo_one: ['{{count}} hour ago', 'vor {{count}} Stunde'],
      hoursAgo_other: ['{{count}} hours ago', 'vor {{count}} Stunden'],
      daysAgo_one: ['{{count}} day ago', 'vor {{count}} Tag'],
      daysAgo_other: ['{{count}} days ago', 'vor {{count}} Tagen'],
    },
  },
} satisfies Words;

/**
 * Adds a member to the catalogue's interface by declaration merging. It exists for the compiler
 * alone and loads no words at run time. The member's name has to differ from those that other word
 * files add, because merged declarations can't give one member two types.
 */
declare module '@/i18n/catalogue' {
  interface WordFiles {
    goalsRollupPage: typeof words;
  }
}
