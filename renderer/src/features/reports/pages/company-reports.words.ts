/*
 * Supplies the English and German wording shared by several company-wide reports: the company job
 * states, cohorts, funnel, communication, engagement and revenue. Each report has its own branch
 * under analytics, which lets a page set that branch as its key prefix and ask for short keys such
 * as title or emptyDesc. Leaves are pairs with English first and German second. Figures,
 * thresholds and month names come in through named placeholders, so the text holds no limits of
 * its own except the 30 days of the active30d wording.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Renaming a branch breaks pages that reach it by prefix or full path, as
 * analytics.engagement.rowStats is reached. A funnel stage key recurs in stages, recommendations
 * and enums.funnelStage, so a new stage needs an entry in each. Only recommendations has no
 * invited entry: its texts describe the loss from the stage before, and nothing precedes the
 * invitation. Percent signs belong to the templates because German puts a space before them: with
 * n 12 and pct 80, curveCurrent gives "Now: 12 (80%)" and "Jetzt: 12 (80 %)". Callers therefore
 * pass pct and target without a sign.
 */
export const words = {
  analytics: {
    companyJob: {
      noClientsTitle: ['No clients yet', 'Noch keine Klienten'],
      noClientsDesc: [
        'This report is computed once the company has a client.',
        'Dieser Bericht wird berechnet, sobald das Unternehmen einen Klienten hat.',
      ],
      cancelledDesc: [
        'The computation was cancelled before it ran.',
        'Die Berechnung wurde vor dem Start abgebrochen.',
      ],
      failedTitle: [
        'The report could not be computed',
        'Der Bericht konnte nicht berechnet werden',
      ],
    },
    cohort: {
      title: ['Cohorts', 'Kohorten'],
      subtitle: [
        'Who stayed, by the month in which they started',
        'Wer geblieben ist, nach Startmonat',
      ],
      emptyTitle: ['No cohorts', 'Keine Kohorten'],
      emptyDesc: [
        'No client started in these months.',
        'In diesen Monaten hat kein Klient begonnen.',
      ],
      tooFewClients: ['Too few clients', 'Zu wenige Klienten'],
      cohorts: ['Cohorts', 'Kohorten'],
      month: ['Start month', 'Startmonat'],
      started: ['Started', 'Begonnen'],
      active: ['Still active', 'Noch aktiv'],
      churned: ['Gone', 'Gegangen'],
      retention: ['Retention', 'Bindung'],
      avgContract: ['Mean contract, months', 'Ø Vertrag, Monate'],
      heatmapTitle: ['Retention by month', 'Bindung nach Monat'],
      overlayTitle: ['Retention curves', 'Bindungskurven'],
      targetLabel: ['Target {{target}}%', 'Ziel {{target}} %'],
      curveCohort: ['Cohort {{month}}', 'Kohorte {{month}}'],
      curveStart: ['Start: {{n}}', 'Start: {{n}}'],
      curveCurrent: ['Now: {{n}} ({{pct}}%)', 'Jetzt: {{n}} ({{pct}} %)'],
    },
    funnel: {
      title: ['Funnel', 'Funnel'],
      subtitle: [
        'From the invitation to an active client',
        'Von der Einladung zum aktiven Klienten',
      ],
      emptyTitle: ['No invitations', 'Keine Einladungen'],
      emptyDesc: [
        'No client was invited in this period.',
        'In diesem Zeitraum wurde kein Klient eingeladen.',
      ],
      funnelTitle: ['Stages', 'Stufen'],
      stageComparison: ['Stage comparison', 'Stufen im Vergleich'],
      overallConversion: ['Overall conversion', 'Gesamtquote'],
      largestFalloff: ['Largest drop', 'Größter Verlust'],
      byTrainer: ['Conversion by trainer', 'Quote nach Trainer'],
      trainer: ['Trainer', 'Trainer'],
      conversion: ['Conversion', 'Quote'],
      stages: {
        invited: ['Invited', 'Eingeladen'],
        accepted: ['Accepted', 'Angenommen'],
        contracted: ['Contracted', 'Mit Vertrag'],
        firstSession: ['First session', 'Erste Einheit'],
        active30d: ['Active, 30 days', 'Aktiv, 30 Tage'],
      },
      recommendations: {
        accepted: [
          'This share of those invited did not accept the invitation.',
          'Dieser Anteil der Eingeladenen hat die Einladung nicht angenommen.',
        ],
        contracted: [
          'This share of those who accepted has no contract.',
          'Dieser Anteil hat angenommen, aber keinen Vertrag.',
        ],
        firstSession: [
          'This share of those with a contract has had no session.',
          'Dieser Anteil hat einen Vertrag, aber noch keine Einheit.',
        ],
        active30d: [
          'This share of those who began has not trained in the last 30 days.',
          'Dieser Anteil hat begonnen, aber seit 30 Tagen nicht trainiert.',
        ],
      },
    },
    communication: {
      title: ['Communication', 'Kommunikation'],
      subtitle: [
        'Messages in your conversations with clients',
        'Nachrichten in deinen Unterhaltungen mit Klienten',
      ],
      emptyTitle: ['No messages', 'Keine Nachrichten'],
      emptyDesc: [
        'Your own conversations with clients whom you can open were silent in this period.',
        'In deinen eigenen Unterhaltungen mit Klienten, die du öffnen kannst, wurde in diesem Zeitraum nichts geschrieben.',
      ],
      messages: ['Messages', 'Nachrichten'],
      fromStaff: ['From trainers', 'Von Trainern'],
      fromClients: ['From clients', 'Von Klienten'],
      conversations: ['Conversations', 'Unterhaltungen'],
      conversation: ['Conversation', 'Unterhaltung'],
      perDay: ['Messages per day', 'Nachrichten pro Tag'],
      split: ['Who writes', 'Wer schreibt'],
      topConversations: ['Top conversations', 'Aktivste Unterhaltungen'],
    },
    engagement: {
      title: ['Engagement', 'Engagement'],
      subtitle: [
        'The scores of every client you can open',
        'Die Werte aller Klienten, die du öffnen kannst',
      ],
      loadError: [
        'The engagement scores could not be loaded.',
        'Die Engagement-Werte konnten nicht geladen werden.',
      ],
      avgScore: ['Average score', 'Mittlerer Wert'],
      clientsCounted: ['Clients counted', 'Gezählte Klienten'],
      activeLabel: ['Score {{score}} or more', 'Wert ab {{score}}'],
      inactiveLabel: ['Score below {{score}}', 'Wert unter {{score}}'],
      noDataLabel: ['New or without data', 'Neu oder ohne Daten'],
      scoreDistribution: ['Score distribution', 'Verteilung der Werte'],
      noClients: ['No client has a score yet.', 'Noch hat kein Klient einen Wert.'],
      lowestScores: ['Lowest scores', 'Niedrigste Werte'],
      noLowScores: ['Nobody is below {{score}}.', 'Niemand liegt unter {{score}}.'],
      rowStats: [
        'Sessions {{workouts}} · Messages to you {{messages}} · Surveys {{surveys}}',
        'Einheiten {{workouts}} · Nachrichten an dich {{messages}} · Fragebögen {{surveys}}',
      ],
    },
    revenue: {
      title: ['Revenue', 'Umsatz'],
      subtitle: ['Income from coaching', 'Einnahmen aus dem Coaching'],
      unavailableTitle: ['Revenue figures are not available', 'Umsatzzahlen sind nicht verfügbar'],
      unavailableDesc: [
        'What clients pay is not added up here.',
        'Was Klienten zahlen, wird hier nicht zusammengerechnet.',
      ],
    },
  },
  enums: {
    funnelStage: {
      invited: ['Invitation', 'Einladung'],
      accepted: ['Acceptance', 'Annahme'],
      contracted: ['Contract', 'Vertrag'],
      firstSession: ['First session', 'Erste Einheit'],
      active30d: ['Staying active', 'Aktiv bleiben'],
    },
  },
} satisfies Words;
