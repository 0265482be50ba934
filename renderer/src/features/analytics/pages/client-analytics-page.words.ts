/*
 * Supplies the English and German texts of the client analytics page, and adds their type to the
 * app's catalogue. The nesting of the object spells the translation key: `analytics`,
 * `clientPage`, `tabs` and `goals` give `analytics.clientPage.tabs.goals`. Some keys are put
 * together at run time from an id, so a search for the full key does not find every use, and
 * renaming an entry means checking the ids as well.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Each pair holds English first and German second. A placeholder such as `{{count}}` is filled by
 * its name, so it must be spelled alike in both. Entries ending in `_one` and `_other` are plural
 * forms of one key, chosen by `count`: `daysLeft` gives "1 day left" for 1 and "3 days left" for
 * 3, so the two must be renamed together. Periods such as 30 or 90 days are plain words here, not
 * placeholders; if a calculation changes its period, both languages have to be edited by hand.
 */
export const words = {
  analytics: {
    sessionCompletion: {
      label: ['Session completion', 'Abschlussquote'],
      hint_one: [
        'Share of started sessions that were completed. Basis: {{count}} session.',
        'Anteil der begonnenen Einheiten, die abgeschlossen wurden. Grundlage: {{count}} Einheit.',
      ],
      hint_other: [
        'Share of started sessions that were completed. Basis: {{count}} sessions.',
        'Anteil der begonnenen Einheiten, die abgeschlossen wurden. Grundlage: {{count}} Einheiten.',
      ],
      compositeLabel: ['Overall completion', 'Abschlussquote gesamt'],
      compositeHint: [
        'Weighted mean over the active plans and the last 90 days. Supplements count half, and sessions that were never started do not count.',
        'Gewichtetes Mittel über die aktiven Pläne und die letzten 90 Tage. Supplemente zählen zur Hälfte, nie begonnene Einheiten nicht.',
      ],
    },
    clientPage: {
      tabs: {
        overview: ['Overview', 'Übersicht'],
        progress: ['Progress', 'Fortschritt'],
        goals: ['Goals', 'Ziele'],
        nutrition: ['Nutrition', 'Ernährung'],
        communication: ['Communication', 'Kommunikation'],
        risks: ['Risks', 'Risiken'],
        explorer: ['Explorer', 'Explorer'],
      },
      computing: ['Computing … {{percent}}%', 'Wird berechnet … {{percent}} %'],
      interrupted: [
        'The data changed while the figures were being computed.',
        'Die Daten haben sich während der Berechnung geändert.',
      ],
      refresh: ['Refresh', 'Aktualisieren'],
      updated: ['Updated {{time}}', 'Stand: {{time}}'],
      engagementScore: ['engagement', 'Engagement'],
      engagement: {
        title: ['Engagement', 'Engagement'],
        // Those that were broken off count, too.
        improving: [
          'More sessions begun than the week before',
          'Mehr Einheiten begonnen als in der Woche davor',
        ],
        declining: [
          'Fewer sessions begun than the week before',
          'Weniger Einheiten begonnen als in der Woche davor',
        ],
        stable: [
          'As many sessions begun as the week before',
          'So viele Einheiten begonnen wie in der Woche davor',
        ],
        noData: ['Nothing to measure yet', 'Noch nichts zu messen'],
        newAccount: ['New client', 'Neuer Klient'],
        workoutCompletion: ['Training', 'Training'],
        progressTracking: ['Tracking', 'Erfassung'],
        goalAchievement: ['Goals', 'Ziele'],
        planAdherence: ['Supplements', 'Supplemente'],
        basis: [
          'Over the last 30 days; goals since the beginning',
          'Über die letzten 30 Tage; Ziele seit Beginn',
        ],
      },
      riskLevelBadge: {
        low: ['Low risk', 'Geringes Risiko'],
        medium: ['Medium risk', 'Mittleres Risiko'],
        high: ['High risk', 'Hohes Risiko'],
        critical: ['Critical risk', 'Kritisches Risiko'],
      },
      severity: {
        low: ['Low', 'Gering'],
        medium: ['Medium', 'Erhöht'],
        high: ['High', 'Hoch'],
        critical: ['Critical', 'Kritisch'],
      },
      // Only their last 90 days are counted.
      streakBest: ['Best in 90 days: {{days}}', '90-Tage-Rekord: {{days}}'],
      streaksTitle: ['Streaks', 'Serien'],
      noActiveStreaks: ['No streaks yet.', 'Noch keine Serien.'],
      recentAchievements: ['Recent achievements', 'Letzte Erfolge'],
      noAchievements: ['No recent achievements.', 'Keine Erfolge in letzter Zeit.'],
      activeRisks: ['Active risks', 'Aktuelle Risiken'],
      avgPerWeek: ['Avg. per week', 'Ø pro Woche'],
      completed: ['Completed', 'Erreicht'],
      completionRate: ['Completion rate', 'Erfolgsquote'],
      onTrack: ['On track', 'Auf Kurs'],
      atRisk: ['At risk', 'Gefährdet'],
      totalPlans: ['Total plans', 'Pläne gesamt'],
      overview: {
        goalCompletion: ['Goal completion', 'Zielerreichung'],
        activePlans: ['Active plans', 'Aktive Pläne'],
        workoutPlans: ['Active workout plans', 'Aktive Trainingspläne'],
        contract: ['Contract', 'Vertrag'],
        daysLeft_one: ['{{count}} day left', 'Noch {{count}} Tag'],
        daysLeft_other: ['{{count}} days left', 'Noch {{count}} Tage'],
      },
      progress: {
        metricsTracked: ['Metrics tracked', 'Erfasste Messwerte'],
        totalEntries: ['Entries, 90 days', 'Einträge, 90 Tage'],
        currentStreak: ['Current streak', 'Aktuelle Serie'],
        byCategory: ['By category', 'Nach Kategorie'],
        biggestImprovements: [
          'Largest rises, first to last day',
          'Stärkste Anstiege vom ersten zum letzten Tag',
        ],
        concerningDeclines: [
          'Largest falls, first to last day',
          'Stärkste Rückgänge vom ersten zum letzten Tag',
        ],
        stagnantMetrics: [
          'Little change, first to last day',
          'Kaum verändert vom ersten zum letzten Tag',
        ],
        none: ['None', 'Keine'],
      },
      goals: {
        totalGoals: ['Goals', 'Ziele'],
        inProgress: ['In progress', 'In Arbeit'],
        goalStatus: ['Goal status', 'Stand der Ziele'],
        completeSub: ['complete', 'erreicht'],
        unmeasured: ['Not measured', 'Ohne Messwert'],
        milestones: ['Milestones', 'Meilensteine'],
        total: ['Total', 'Gesamt'],
        upcoming: ['Upcoming', 'Anstehend'],
        overdue: ['Overdue', 'Überfällig'],
        overdueMilestones: ['Overdue milestones', 'Überfällige Meilensteine'],
        progress: ['Progress', 'Fortschritt'],
        avgProgress: ['Avg. progress', 'Ø Fortschritt'],
        velocity: ['Pace', 'Tempo'],
        velocityValue: ['{{value}}%/wk', '{{value}} %/Wo.'],
        byCategory: ['By category', 'Nach Kategorie'],
        doneCount: ['{{completed}} of {{total}} done', '{{completed}} von {{total}} erreicht'],
      },
      nutrition: {
        title: ['Nutrition', 'Ernährung'],
        daysWithPlan: ['Days with a plan', 'Tage mit Plan'],
        changesPerMonth: ['Changes per month', 'Wechsel pro Monat'],
        planSingleDay: ['Single day', 'Tagesplan'],
        planWeekly: ['Weekly', 'Wochenplan'],
        planCustom: ['Custom', 'Individuell'],
        plansSub: ['in total', 'gesamt'],
        reportedAdherence: [
          'Meals logged on {{rate}}% of the last 90 days with a plan',
          'Mahlzeiten an {{rate}} % der letzten 90 Tage mit Plan eingetragen',
        ],
        supplements: ['Supplements', 'Supplemente'],
        active: ['Active', 'Aktiv'],
      },
      comm: {
        notes: ['Notes', 'Notizen'],
        totalNotes: ['Total notes', 'Notizen gesamt'],
        last30d: ['Last 30 days', 'Letzte 30 Tage'],
        last7d: ['Last 7 days', 'Letzte 7 Tage'],
        avgPerMonth: ['Avg. per month', 'Ø pro Monat'],
        daysSince: ['Days since the last', 'Tage seit der letzten'],
        messages: ['Messages with you', 'Nachrichten mit dir'],
        totalMessages: ['Last 90 days', 'Letzte 90 Tage'],
        avgResponse: ['Avg. response time', 'Ø Antwortzeit'],
        responsiveness: ['Answered within a day', 'Binnen eines Tages beantwortet'],
        client: ['By the client', 'Vom Klienten'],
        trainer: ['By you', 'Von dir'],
      },
      risksTab: {
        indicators: ['Risk indicators', 'Risikohinweise'],
        noRisks: ['No threshold has been crossed.', 'Kein Schwellenwert wurde überschritten.'],
      },
    },
  },
} satisfies Words;

/**
 * Because this file has imports and exports, the block extends the existing catalogue module
 * instead of declaring a new one. It exists for the type checker alone and leaves nothing at run
 * time, so it does not itself load or register any text. The path must lead to the same module as
 * the import at the top.
 */
declare module '@/i18n/catalogue' {
  // Interfaces of the same name merge, so this adds one property to `WordFiles` and leaves those
  // declared elsewhere in place. The name must stay `WordFiles` and the interface must stay inside
  // the block, or it would become a separate type that the catalogue does not see.
  interface WordFiles {
    /**
     * Taken from the object itself, so an entry added or renamed above changes the type without a
     * second list to maintain. This works because `satisfies` checks the object against `Words`
     * and still keeps its exact keys, which a plain annotation would widen away. The property name
     * has to be unique among the merged declarations: a second one of the same name with another
     * type does not compile.
     */
    clientAnalyticsPage: typeof words;
  }
}
