/*
 * Holds the words of the PDF report as pairs, English first and German second. They lie under
 * `analytics.pdfReport`, the path by which the report's code looks them up. The file has no logic;
 * its second part makes the words known to the catalogue's types.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `satisfies` checks the shape but keeps the exact keys, from which the report's sections derive
 * the type of their lookup. A placeholder in double braces must have the same name in both
 * languages and in the call that fills it. The basis note promises 90 days unless a line says
 * otherwise, so a label for another period has to name it, as "Sessions (30 days)" does. Row
 * labels must also stay short: a test measures their width in both languages.
 */
export const words = {
  analytics: {
    pdfReport: {
      title: ['Progress report', 'Fortschrittsbericht'],
      generated: ['Generated on {{date}}', 'Erstellt am {{date}}'],
      basis: [
        'Training, food diary, supplements and measurements cover the last 90 days, unless a line names its own period. Plans and goals are shown as of the date above.',
        'Training, Ernährungstagebuch, Supplemente und Messwerte umfassen die letzten 90 Tage, sofern eine Zeile keinen eigenen Zeitraum nennt. Pläne und Ziele zeigen den Stand am oben genannten Tag.',
      ],
      workoutPerformance: ['Workout performance', 'Trainingsleistung'],
      sessions: ['Sessions', 'Einheiten'],
      sessions30d: ['Sessions (30 days)', 'Einheiten (30 Tage)'],
      perWeek: ['Per week (30 days)', 'Pro Woche (30 Tage)'],
      totalVolume: ['Total volume', 'Gesamtvolumen'],
      columnExercise: ['Exercise', 'Übung'],
      columnBest: ['Best set', 'Bester Satz'],
      columnReps: ['Reps', 'Wdh.'],
      columnDate: ['Date', 'Datum'],
      nutrition: ['Nutrition', 'Ernährung'],
      activePlans: ['Active plans', 'Aktive Pläne'],
      daysWithPlan: ['Days with a plan (total)', 'Tage mit Plan (insgesamt)'],
      daysLogged: ['Logged on days with a plan', 'Eingetragen an Tagen mit Plan'],
      share: ['{{count}} of {{of}}', '{{count}} von {{of}}'],
      adherence: ['Adherence', 'Plantreue'],
      supplements: ['Supplements', 'Supplemente'],
      activeSupplements: ['Active supplements', 'Aktive Supplemente'],
      dosesScheduled: ['Doses scheduled', 'Geplante Einnahmen'],
      dosesTaken: ['Doses taken', 'Erfolgte Einnahmen'],
      progressMetrics: ['Measurements', 'Messwerte'],
      metricsTracked: ['Measurements tracked', 'Erfasste Messwerte'],
      entries: ['Entries', 'Einträge'],
      columnMetric: ['Measurement', 'Messwert'],
      columnStart: ['First day', 'Erster Tag'],
      columnCurrent: ['Last day', 'Letzter Tag'],
      columnChange: ['Change', 'Veränderung'],
      goals: ['Goals', 'Ziele'],
      inProgress: ['In progress', 'In Arbeit'],
      completed: ['Completed', 'Erreicht'],
      completionRate: ['Completion rate', 'Erfolgsquote'],
      columnCategory: ['Category', 'Kategorie'],
      communication: ['Communication', 'Kommunikation'],
      notes30d: ['Notes (30 days)', 'Notizen (30 Tage)'],
      messages30d: ['Chat with author (30 days)', 'Chat mit Verfasser (30 Tage)'],
      responsiveness: ['Client’s response rate', 'Antwortquote des Klienten'],
    },
  },
} satisfies Words;

/**
 * Adds an entry to the catalogue's interface by declaration merging. It exists for the type
 * checker alone and registers nothing at run time.
 */
declare module '@/i18n/catalogue' {
  interface WordFiles {
    clientReport: typeof words;
  }
}
