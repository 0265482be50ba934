/*
 * Holds the texts of the portfolio page and its client picker, each as a pair of English and
 * German. Code reaches them by dotted path, and some paths are put together at run time: the page
 * appends a tab id or 'company', 'team' or 'own' to a fixed beginning. Renaming such a key
 * therefore means changing the ids in the page too, where a search for the full path finds
 * nothing. The satisfies check tests the shape against the catalogue's type and still keeps the
 * exact keys.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Keys that end in _one, _other or _zero are i18next plural forms, asked for without the ending
 * and with a count. For daysAgo, 0 gives "today", 1 gives "1 day ago" and 3 gives "3 days ago".
 * Both forms are needed even where the English is the same, as in andMore, because the German
 * differs. Names in double braces are filled in by the caller and must match in both languages.
 * Limits in the findings arrive that way, but periods such as 30 or 90 days are fixed words and
 * have to be changed along with the calculation.
 */
export const words = {
  clientPicker: {
    noMatch: ['No client matches.', 'Kein Klient passt zur Suche.'],
  },
  analytics: {
    portfolio: {
      title: ['Portfolio', 'Portfolio'],
      whose: {
        company: ['All clients of the company', 'Alle Klienten des Unternehmens'],
        team: ['Your clients and those of your trainers', 'Deine Klienten und die deiner Trainer'],
        own: ['Your clients', 'Deine Klienten'],
      },
      updated: ['Updated {{at}}', 'Stand {{at}}'],
      refresh: ['Refresh', 'Aktualisieren'],
      tabs: {
        overview: ['Overview', 'Übersicht'],
        segmentation: ['Segmentation', 'Segmente'],
        alerts: ['Alerts', 'Hinweise'],
        opportunities: ['Opportunities', 'Chancen'],
        compare: ['Compare', 'Vergleich'],
      },
      kpi: {
        prs30dHint: [
          'Exercises whose best set is from these days, even if it was the first',
          'Übungen, deren bester Satz aus diesen Tagen stammt, auch wenn es der erste war',
        ],
        churn30dHint: [
          'Clients who left in the last 30 days, not a prediction',
          'Klienten, die in den letzten 30 Tagen gegangen sind, keine Prognose',
        ],
      },
      noTrends: [
        'Trends appear once clients are active.',
        'Verläufe erscheinen, sobald Klienten aktiv sind.',
      ],
      trendsTitle: ['Trends', 'Verläufe'],
      segmentationTitle: ['Engagement scores', 'Engagement-Werte'],
      scoreBand: ['Score {{range}}', 'Wert {{range}}'],
      noClientsInSegment: ['No client is in this band.', 'In diesem Bereich liegt kein Klient.'],
      workoutsCount_one: ['{{count}} session', '{{count}} Einheit'],
      workoutsCount_other: ['{{count}} sessions', '{{count}} Einheiten'],
      prsCount_one: ['{{count}} best lift', '{{count}} Bestwert'],
      prsCount_other: ['{{count}} best lifts', '{{count}} Bestwerte'],
      daysAgo_one: ['{{count}} day ago', 'vor {{count}} Tag'],
      daysAgo_other: ['{{count}} days ago', 'vor {{count}} Tagen'],
      daysAgo_zero: ['today', 'heute'],
      noTraining: ['no current training plan', 'kein aktueller Trainingsplan'],
      notLately: [
        'no logged workout in {{days}} days',
        'kein Training in {{days}} Tagen eingetragen',
      ],
      clientCount_one: ['{{count}} client', '{{count}} Klient'],
      clientCount_other: ['{{count}} clients', '{{count}} Klienten'],
      contractEnded: ['Ended', 'Beendet'],
      clientTabTitle: ['Client', 'Klient'],
      andMore_one: ['and {{count}} more', 'und {{count}} weiterer'],
      andMore_other: ['and {{count}} more', 'und {{count}} weitere'],
      noActiveAlerts: ['No active alerts', 'Keine offenen Hinweise'],
      noOpportunitiesYet: ['No opportunities yet', 'Noch keine Chancen'],
      priority: {
        '1': ['High', 'Hoch'],
        '2': ['Medium', 'Mittel'],
        '3': ['Low', 'Niedrig'],
      },
      findings: {
        healthSyncStale: {
          title_one: [
            '{{count}} client without new data from watch or phone',
            '{{count}} Klient ohne neue Daten von Uhr oder Handy',
          ],
          title_other: [
            '{{count}} clients without new data from watch or phone',
            '{{count}} Klienten ohne neue Daten von Uhr oder Handy',
          ],
          description: [
            'No sync for more than {{hours}} hours',
            'Seit über {{hours}} Stunden keine Synchronisierung',
          ],
          action: ['Ask them to open their app', 'Bitte sie, ihre App zu öffnen'],
        },
        contractsEnding: {
          title_one: ['{{count}} contract ending or over', '{{count}} Vertrag endet oder endete'],
          title_other: [
            '{{count}} contracts ending or over',
            '{{count}} Verträge enden oder endeten',
          ],
          description: [
            'Within {{days}} days, or already over',
            'Binnen {{days}} Tagen oder schon vorbei',
          ],
          action: ['Talk about a renewal', 'Sprich die Verlängerung an'],
        },
        lowEngagement: {
          title_one: ['{{count}} client with low engagement', '{{count}} Klient ist wenig aktiv'],
          title_other: [
            '{{count}} clients with low engagement',
            '{{count}} Klienten sind wenig aktiv',
          ],
          description: [
            'Score below {{score}} or no data, except when new, on a break, or active without a training plan',
            'Wert unter {{score}} oder keine Daten, außer bei Neuen, in Pausen und bei Aktivität ohne Trainingsplan',
          ],
          action: ['Get in touch', 'Nimm Kontakt auf'],
        },
        advancedProgramming: {
          title_one: [
            '{{count}} client ready for advanced programming',
            '{{count}} Klient ist bereit für mehr',
          ],
          title_other: [
            '{{count}} clients ready for advanced programming',
            '{{count}} Klienten sind bereit für mehr',
          ],
          description: [
            'Score of at least {{score}} and more than {{prs}} best lifts in 30 days',
            'Wert ab {{score}} und mehr als {{prs}} Bestwerte in 30 Tagen',
          ],
          action: [
            'Offer a more demanding training block',
            'Biete einen anspruchsvolleren Trainingsblock an',
          ],
        },
      },
      compare: {
        add: ['Add a client', 'Klient hinzufügen'],
        remove: ['Remove {{name}}', '{{name}} entfernen'],
        emptyTitle: ['Compare clients', 'Klienten vergleichen'],
        emptyDesc: [
          'Choose up to {{max}} clients to see their figures side by side.',
          'Wähle bis zu {{max}} Klienten, um ihre Zahlen nebeneinander zu sehen.',
        ],
        rows: {
          engagement: ['Engagement', 'Engagement'],
          adherence: ['Started sessions completed, 90 days', 'Zu Ende trainiert, 90 Tage'],
          workouts: ['Sessions, 30 days', 'Einheiten, 30 Tage'],
          records: ['Best lifts, 30 days', 'Bestwerte, 30 Tage'],
          goalsProgress: ['Goal progress', 'Zielfortschritt'],
          goalsCompleted: ['Goals completed', 'Erreichte Ziele'],
          lastActive: ['Last logged workout', 'Letztes eingetragenes Training'],
          lastContact: ['Last note', 'Letzte Notiz'],
          contract: ['Contract days left', 'Restlaufzeit'],
        },
      },
    },
  },
} satisfies Words;
