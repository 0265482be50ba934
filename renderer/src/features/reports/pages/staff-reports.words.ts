/*
 * Supplies the English and German texts for the report ranges, the staff performance report and
 * the team activity report. The nesting of the object forms the translation keys: the staff page
 * sets the prefix analytics.staffPerformance and then asks for title or loading beneath it. Some
 * keys are put together at run time, so a search for the full key will not find each use.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Each entry is a pair with English first and German second; swapping the two would still satisfy
 * a type that only asks for two strings. The placeholder {{count}} must keep its spelling in both,
 * since i18next fills it in by name: a count of 30 gives "Last 30 days" and "Letzte 30 Tage". The
 * keys under tabs have to match the tab ids of the staff page, which builds tabs.trainers and
 * tabs.managers from them. Using satisfies checks the shape against Words while keeping the exact
 * keys in the type, which a plain annotation would widen.
 */
export const words = {
  analytics: {
    reportRange: {
      days: ['Last {{count}} days', 'Letzte {{count}} Tage'],
      months: ['Last {{count}} months', 'Letzte {{count}} Monate'],
    },
    staffPerformance: {
      title: ['Staff performance', 'Teamleistung'],
      subtitle: ['Trainers and managers side by side', 'Trainer und Manager im Vergleich'],
      accessRestricted: ['Access restricted', 'Kein Zugriff'],
      accessRestrictedDesc: [
        'Only owners and managers can see this report.',
        'Diesen Bericht sehen nur Inhaber und Manager.',
      ],
      tabs: {
        trainers: ['Trainers', 'Trainer'],
        managers: ['Managers', 'Manager'],
      },
      loading: ['Loading the team’s figures', 'Die Zahlen des Teams werden geladen'],
      noTrainerData: ['No trainers to compare', 'Keine Trainer zum Vergleichen'],
      noManagerData: ['No managers to compare', 'Keine Manager zum Vergleichen'],
      noDataHint: [
        'Their figures appear here once they look after clients.',
        'Die Zahlen erscheinen hier, sobald Trainer Klienten betreuen.',
      ],
      sessionsTitle: ['Sessions delivered', 'Durchgeführte Einheiten'],
      radarNote: [
        'against the team’s best; choose a trainer below',
        'gemessen am Bestwert; wähle unten einen Trainer',
      ],
      benchmarks: {
        retention: ['Mean of the trainers’ retention', 'Bindung, Mittel der Trainer'],
        sessions: ['Sessions per trainer', 'Einheiten je Trainer'],
        rating: ['Mean session rating', 'Mittlere Bewertung'],
        response: ['Mean response in hours', 'Mittlere Antwortzeit in Stunden'],
      },
      trainerTable: {
        trainer: ['Trainer', 'Trainer'],
        active: ['Active clients', 'Aktive Klienten'],
        sessions: ['Sessions', 'Einheiten'],
        rating: ['Rating', 'Bewertung'],
        messages: ['Messages', 'Nachrichten'],
        notes: ['Notes', 'Notizen'],
        response: ['Response, hours', 'Antwort, Std.'],
        retention: ['Retention', 'Bindung'],
      },
      managerTable: {
        manager: ['Manager', 'Manager'],
        trainers: ['Trainers', 'Trainer'],
        totalClients: ['Clients', 'Klienten'],
        active: ['Active', 'Aktiv'],
        sessions: ['Sessions', 'Einheiten'],
        avgRetention: ['Mean of the trainers’ retention', 'Bindung, Mittel der Trainer'],
        messages: ['Messages', 'Nachrichten'],
      },
    },
    teamActivity: {
      title: ['Team activity', 'Teamaktivität'],
      subtitle: ['Screen time by area and client', 'Bildschirmzeit nach Bereich und Klient'],
      bucket: ['Resolution', 'Auflösung'],
      buckets: {
        day: ['Per day', 'Pro Tag'],
        week: ['Per week', 'Pro Woche'],
      },
      emptyTitle: ['No screen time', 'Keine Bildschirmzeit'],
      emptyDesc: [
        'Time appears here once your team works in the application.',
        'Hier erscheint die Zeit, die dein Team in der Anwendung arbeitet.',
      ],
      total: ['Total', 'Gesamt'],
      staff: ['Team members', 'Teammitglieder'],
      clients: ['Clients', 'Klienten'],
      member: ['Member', 'Mitglied'],
      byStaff: ['By team member', 'Nach Teammitglied'],
      byClient: ['By client', 'Nach Klient'],
    },
  },
} satisfies Words;
