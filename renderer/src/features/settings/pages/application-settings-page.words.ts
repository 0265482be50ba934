/*
 * Holds the English and German texts for the controls on the pages for appearance, language and
 * synchronisation, including the diagnosis with its support report. The titles and subtitles of
 * these pages are not among them: the page takes those from settings.sidebar and
 * settings.navigation.descriptions in settings-destinations.words.ts.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Several hints promise behaviour and hold only as long as the code does the same. Changing the
 * units alters the display and leaves stored values alone, reminders and weekly figures follow the
 * time zone, and staple foods appear whatever the market. Under sync, "failed" assures the user
 * that changes are kept, while "skipped" is no failure: another run is already under way.
 * "nothingWaiting" speaks only of changes to be sent, not of data still to be received. In the
 * diagnosis, a prepared report is not yet a sent one, and the report names the state of the queues
 * but never the content of the data.
 */
export const words = {
  settings: {
    theme: {
      group: ['Colours', 'Farben'],
      label: ['Theme', 'Design'],
      hint: ['Applies to every window', 'Gilt für alle Fenster'],
      dark: ['Dark', 'Dunkel'],
      light: ['Light', 'Hell'],
      system: ['System', 'System'],
    },
    display: ['Display', 'Anzeige'],
    languageLabel: ['Language', 'Sprache'],
    units: {
      label: ['Units', 'Einheiten'],
      hint: [
        'Changes how you see values, not what is stored',
        'Ändert deine Anzeige, nicht die gespeicherten Werte',
      ],
      metric: ['Metric (kg, cm)', 'Metrisch (kg, cm)'],
      imperial: ['Imperial (lb, in)', 'Imperial (lb, in)'],
    },
    timezone: {
      label: ['Time zone', 'Zeitzone'],
      hint: [
        'Reminders, quiet hours and weekly figures follow it',
        'Erinnerungen, Ruhezeiten und Wochenwerte richten sich danach',
      ],
    },
    foods: {
      title: ['Food search', 'Lebensmittelsuche'],
      market: ['Market', 'Markt'],
      marketHint: [
        'Whose products are searched; staple foods always show',
        'Wessen Produkte gesucht werden; Grundnahrungsmittel erscheinen immer',
      ],
      unverified: ['Show unverified foods', 'Ungeprüfte Lebensmittel anzeigen'],
      unverifiedHint: [
        'Also search beyond the curated catalogue',
        'Auch außerhalb des gepflegten Katalogs suchen',
      ],
    },
    sync: {
      state: ['Status', 'Stand'],
      nothingWaiting: [
        'No changes are waiting to be sent',
        'Keine Änderungen warten auf den Versand',
      ],
      now: ['Synchronise now', 'Jetzt synchronisieren'],
      complete: ['Synchronisation finished', 'Synchronisierung abgeschlossen'],
      failed: [
        'Not everything could be synchronised. Your changes are kept.',
        'Nicht alles konnte synchronisiert werden. Deine Änderungen bleiben erhalten.',
      ],
      skipped: ['A synchronisation is already running', 'Eine Synchronisierung läuft bereits'],
    },
  },
  syncDiagnosis: {
    title: ['Diagnostics', 'Diagnose'],
    states: {
      ready: [
        'A report tells support the state of your queues, never the content of your data.',
        'Ein Bericht nennt dem Support den Stand deiner Warteschlangen, nie den Inhalt deiner Daten.',
      ],
      disabled: [
        'The diagnosis is switched off on this computer.',
        'Die Diagnose ist auf diesem Computer ausgeschaltet.',
      ],
      unavailable: [
        'The diagnosis is not available right now.',
        'Die Diagnose ist gerade nicht verfügbar.',
      ],
      signed_out: ['Sign in to use the diagnosis.', 'Melde dich an, um die Diagnose zu nutzen.'],
    },
    last_download_at: ['Last received', 'Zuletzt empfangen'],
    last_upload_at: ['Last sent', 'Zuletzt gesendet'],
    report: ['Support report', 'Supportbericht'],
    send: ['Send report', 'Bericht senden'],
    unknown: ['No report yet', 'Noch kein Bericht'],
    report_prepared: ['Prepared, not sent yet', 'Vorbereitet, noch nicht gesendet'],
    report_sent: ['Sent', 'Gesendet'],
    report_unsupported: [
      'This server does not accept reports',
      'Dieser Server nimmt keine Berichte an',
    ],
    report_failed: ['Could not be sent', 'Konnte nicht gesendet werden'],
    supportCode: ['Support code', 'Supportcode'],
    supportCodeHint: ['Quote it when you write to us', 'Nenne ihn, wenn du uns schreibst'],
  },
} satisfies Words;
