/*
 * Holds the English and German texts for the dashboards of trainers, owners and managers, and for
 * the cards on tasks, contract renewals and trainer activity. English comes first in each pair, so
 * swapping the two would show the wrong language without breaking the type. The texts sit under
 * analytics, beside the portfolio branch that the portfolio page's words define, and the two share
 * no branch below that. A second root, enums, holds labels whose keys are values such as
 * workout_session, which have to match the data letter for letter.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Some keys are completed at run time: the manager's table appends a column name such as prs to
 * its table path, so key and column have to be renamed together. A few labels stand in several
 * places, like the one for started sessions completed in 90 days, which the trainer, owner and
 * comparison texts repeat; a new period has to be changed in each. inactiveSub has no plural forms
 * because its wording fits any number: 12 clients of whom 9 are active give "3 not active", and
 * one gives "1 not active".
 */
export const words = {
  analytics: {
    trainerDashboard: {
      title: ['My clients today', 'Meine Klienten heute'],
      beginning: [
        'Figures appear here once a first contract has begun. Prepare clients in the client list, or see on a tour how a day here goes.',
        'Zahlen erscheinen hier, sobald ein erster Vertrag begonnen hat. Bereite Klienten in der Klientenliste vor, oder sieh dir in einer Tour an, wie ein Tag hier abläuft.',
      ],
      openTour: ['Go to the tour', 'Zur Tour'],
      trend: {
        engagement: ['Engagement per week', 'Engagement je Woche'],
        // Not the retention of contracts. A goal reached long ago already gives a score.
        retention: ['Clients with an engagement score', 'Klienten mit Engagement-Wert'],
      },
      stat: {
        // The roster tells them apart, and also lists colleagues' clients.
        totalClients: ['Current and former clients', 'Aktuelle und frühere Klienten'],
        active: ['Active clients', 'Aktive Klienten'],
        engagement: ['Engagement', 'Engagement'],
        retention: ['Retention in 30 days', 'Bindung, 30 Tage'],
        churn30d: ['Churn in 30 days', 'Abgänge, 30 Tage'],
        new30d: ['New in 30 days', 'Neu in 30 Tagen'],
        adherence: ['Started sessions completed, 90 days', 'Zu Ende trainiert, 90 Tage'],
        // One for each exercise, while the cockpit counts every record that was beaten.
        prs30d: ['Best lifts, 30 days', 'Bestwerte, 30 Tage'],
        goalRate: ['Goals completed', 'Erreichte Ziele'],
      },
      inactiveSub: ['{{count}} not active', '{{count}} nicht aktiv'],
      engagementTitle: ['Engagement scores', 'Engagement-Werte'],
      clientsLabel: ['Clients', 'Klienten'],
      opportunitiesTitle: ['Opportunities', 'Chancen'],
      noOpportunities: ['No opportunities right now.', 'Gerade gibt es keine Chancen.'],
      communicationTitle: ['Communication', 'Kommunikation'],
      comm: {
        // A member's mirror holds none of the chats that colleagues have with the clients.
        notContacted7d: [
          'No note or direct chat with you, 7 days',
          '7 Tage ohne Notiz oder Direktchat mit dir',
        ],
        notContacted14d: [
          'No note or direct chat with you, 14 days',
          '14 Tage ohne Notiz oder Direktchat mit dir',
        ],
        avgResponseTime: ['Your response time', 'Deine Antwortzeit'],
        notes30d: ['Notes, 30 days', 'Notizen, 30 Tage'],
      },
      goalsTitle: ['Goals', 'Ziele'],
      goals: {
        total: ['Total', 'Gesamt'],
        completionRate: ['Completion rate', 'Erfolgsquote'],
        atRisk: ['Behind schedule, active clients', 'Im Rückstand, aktive Klienten'],
        withoutGoals: ['Clients without goals', 'Klienten ohne Ziel'],
      },
      needsAttentionTitle: ['Needs attention', 'Braucht Aufmerksamkeit'],
      noAtRisk: [
        'No client is reported for low engagement.',
        'Kein Klient ist als wenig aktiv gemeldet.',
      ],
      alertsTitle: ['Alerts', 'Hinweise'],
      noAlerts: ['No alerts right now.', 'Gerade gibt es keine Hinweise.'],
      showAll: ['Show all {{count}}', 'Alle {{count}} anzeigen'],
      showLess: ['Show less', 'Weniger anzeigen'],
      severity: {
        critical: ['Critical', 'Kritisch'],
        high: ['High', 'Hoch'],
        medium: ['Medium', 'Mittel'],
        low: ['Low', 'Niedrig'],
      },
    },
    ownerDashboard: {
      title: ['Company overview', 'Unternehmensübersicht'],
      unableToLoadData: [
        'The figures could not be loaded',
        'Die Zahlen konnten nicht geladen werden',
      ],
      clientSegmentsTitle: ['Engagement scores', 'Engagement-Werte'],
      byScore: [
        'former clients too; no data counts as 0',
        'auch frühere Klienten; ohne Daten gilt 0',
      ],
      totalLabel: ['Total', 'Gesamt'],
      workoutPerformanceTitle: ['Workouts', 'Training'],
      workout: {
        sessions30d: ['Sessions, 30 days', 'Einheiten, 30 Tage'],
        adherence: ['Started sessions completed, 90 days', 'Zu Ende trainiert, 90 Tage'],
        prs30d: ['Best lifts, 30 days', 'Bestwerte, 30 Tage'],
      },
      alertSummaryTitle: ['Alert summary', 'Hinweise nach Art'],
      noActiveAlerts: ['No active alerts.', 'Keine offenen Hinweise.'],
      topOpportunitiesTitle: ['Top opportunities', 'Größte Chancen'],
    },
    managerDashboard: {
      title: ['Team overview', 'Teamübersicht'],
      allClientsTitle: ['All clients', 'Alle Klienten'],
      lowestFirst: ['lowest scores first', 'niedrigste Werte zuerst'],
      table: {
        name: ['Name', 'Name'],
        engagement: ['Engagement', 'Engagement'],
        workouts30d: ['Sessions, 30 days', 'Einheiten, 30 Tage'],
        prs: ['Best lifts, 30 days', 'Bestwerte, 30 Tage'],
        lastActive: ['Last logged workout', 'Letztes eingetragenes Training'],
        contract: ['Contract', 'Vertrag'],
      },
    },
    myTasks: {
      title: ['My open tasks', 'Meine offenen Aufgaben'],
      empty: ['No open task is assigned to you.', 'Dir ist keine offene Aufgabe zugewiesen.'],
      complete: ['Complete “{{title}}”', '„{{title}}“ erledigen'],
      completed: ['“{{title}}” is done', '„{{title}}“ ist erledigt'],
      filters: {
        all: ['All', 'Alle'],
        today: ['Today', 'Heute'],
        overdue: ['Overdue', 'Überfällig'],
        upcoming: ['Upcoming', 'Anstehend'],
        undated: ['No date', 'Ohne Datum'],
        unknown: ['Date unclear', 'Datum unklar'],
      },
    },
    contractSection: {
      title: ['Contract renewals', 'Verlängerungen'],
      windowLabel: ['{{from}} to {{to}}', '{{from}} bis {{to}}'],
      fromDefault: ['One year ago', 'Vor einem Jahr'],
      toDefault: ['today', 'heute'],
      viewRenewals: ['View renewals', 'Ansehen'],
      downloadCsv: ['Save renewals as CSV', 'Verlängerungen als CSV speichern'],
      loadError: [
        'Renewals could not be loaded: {{message}}',
        'Verlängerungen konnten nicht geladen werden: {{message}}',
      ],
      contractsEnded: ['Ended', 'Beendet'],
      renewed: ['Renewed', 'Verlängert'],
      renewalRate: ['Rate', 'Quote'],
      avgGap: ['Mean gap', 'Ø Pause'],
    },
    trainerActivity: {
      actionsPerClientTitle: ['Actions per client', 'Aktionen je Klient'],
      actionsCountLabel: ['in 30 days', 'in 30 Tagen'],
      noActions: ['No actions in the last 30 days.', 'Keine Aktionen in den letzten 30 Tagen.'],
      neglected: ['No action for a long time', 'Lange keine Aktion'],
      col: {
        client: ['Client', 'Klient'],
        thirtyDays: ['30 days', '30 Tage'],
        total: ['Total', 'Gesamt'],
        last: ['Last', 'Zuletzt'],
      },
      timeAllocationTitle: ['Time allocation', 'Zeitverteilung'],
      minCountLabel: ['min in 30 days', 'Min. in 30 Tagen'],
      source: {
        sessions: ['Sessions', 'Einheiten'],
        communication: ['Communication', 'Kommunikation'],
        tracked: ['Screen time', 'Bildschirmzeit'],
      },
      noTimeData: ['No time has been recorded yet.', 'Bisher wurde keine Zeit erfasst.'],
      timePerClient: ['Time per client', 'Zeit je Klient'],
      unableToLoad: [
        'This report could not be loaded.',
        'Dieser Bericht konnte nicht geladen werden.',
      ],
    },
  },
  enums: {
    actionType: {
      workout_session: ['Sessions', 'Einheiten'],
      workout_plan: ['Workout plans', 'Trainingspläne'],
      nutrition_plan: ['Nutrition plans', 'Ernährungspläne'],
      supplement_plan: ['Supplement plans', 'Supplementpläne'],
      goal_update: ['Goals', 'Ziele'],
      note_added: ['Notes', 'Notizen'],
      message_sent: ['Messages', 'Nachrichten'],
      progress_reviewed: ['Measurements', 'Messwerte'],
    },
    featureArea: {
      session_delivery: ['Sessions', 'Einheiten'],
      plan_management: ['Planning', 'Planung'],
      nutrition_management: ['Nutrition', 'Ernährung'],
      communication: ['Chat', 'Chat'],
      analytics: ['Analytics', 'Analysen'],
      goals: ['Goals', 'Ziele'],
      progress_review: ['Progress', 'Fortschritt'],
      admin: ['Admin', 'Verwaltung'],
    },
    portfolioStage: {
      clients: ['Analysing clients', 'Klienten werden ausgewertet'],
      complete: ['Done', 'Fertig'],
    },
  },
} satisfies Words;
