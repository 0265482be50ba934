/*
 * Holds the texts of the job panel as pairs, English first and German second.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * JobRow builds its badge key from the status, so the status group needs the five known values and
 * also unknown. Numbers arrive as count, yet these keys have no plural forms: i18next falls back
 * to the plain key, and clearCount with 3 gives “Clear (3)”.
 */
export const words = {
  analytics: {
    jobPanel: {
      jobs: ['Jobs', 'Aufträge'],
      analyticsJobs: ['Analytics jobs', 'Analyseaufträge'],
      queueTitle: ['Job queue', 'Warteschlange'],
      clearCount: ['Clear ({{count}})', 'Leeren ({{count}})'],
      clearCompletedTitle: ['Hide finished jobs', 'Abgeschlossene Aufträge ausblenden'],
      noRecentJobs: ['No jobs in the last 24 hours', 'Keine Aufträge in den letzten 24 Stunden'],
      cancelJob: ['Cancel job', 'Auftrag abbrechen'],
      secondsAgo: ['{{count}}s ago', 'vor {{count}} Sek.'],
      minutesAgo: ['{{count}}m ago', 'vor {{count}} Min.'],
      hoursAgo: ['{{count}}h ago', 'vor {{count}} Std.'],
      type: {
        correlation: ['Correlation', 'Korrelation'],
        trend: ['Trend Analysis', 'Trendanalyse'],
        dashboard: ['Dashboard', 'Dashboard'],
        cohort: ['Cohorts', 'Kohorten'],
        funnel: ['Funnel', 'Funnel'],
      },
      status: {
        pending: ['Queued', 'Wartet'],
        running: ['Running', 'Läuft'],
        completed: ['Done', 'Fertig'],
        failed: ['Failed', 'Fehlgeschlagen'],
        cancelled: ['Cancelled', 'Abgebrochen'],
        unknown: ['Unknown', 'Unbekannt'],
      },
    },
  },
} satisfies Words;
