/*
 * Holds the interface texts for the metric detail page and for logging and deleting progress
 * entries, in English and German. The nesting forms the key that components pass to the
 * translation function: 'clients.metricDetail.cycle.body' leads to the text that the detail dialog
 * shows for cycle data. Renaming or moving an entry therefore changes its key, and the components
 * that use it must follow. The closing type check tests the structure at compile time but keeps
 * the exact keys in the type, which a plain annotation would widen.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * A leaf is a pair, English first and German second; swapping the two would compile but show the
 * wrong language. Names in double braces are filled in by the caller and must be spelled alike in
 * both texts, since one set of values serves both. The endings _one and _other are i18next plural
 * forms, and callers leave them out: 'calibrating' with count 1 gives "1 more value until there is
 * a usual range", with 3 "3 more values", and 0 takes _other too. Night texts name a night by the
 * day on which it ends.
 */
export const words = {
  clients: {
    metricDetail: {
      open: ['Details', 'Details'],
      loadFailed: ['The metric could not be loaded', 'Der Messwert konnte nicht geladen werden'],
      noPage: ['This metric has no trend page', 'Für diesen Messwert gibt es keine Verlaufsseite'],
      openSessions: ['Open sessions', 'Einheiten öffnen'],
      cycle: {
        body: [
          'Cycle data has its own view and its own consent, and is not shown here.',
          'Zyklusdaten haben eine eigene Ansicht und eine eigene Freigabe und werden hier nicht gezeigt.',
        ],
      },
      withheld: {
        notShared: [
          'The client doesn’t share this category',
          'Der Klient teilt diese Kategorie nicht',
        ],
        unknown: [
          'The client’s consent has not loaded yet',
          'Die Freigabe des Klienten ist noch nicht geladen',
        ],
      },
      timeframe: {
        week: ['Week', 'Woche'],
        month: ['Month', 'Monat'],
        six_months: ['6 months', '6 Monate'],
        year: ['Year', 'Jahr'],
      },
      weekBack: ['One week back', 'Eine Woche zurück'],
      weekForward: ['One week forward', 'Eine Woche vor'],
      chartLabel: ['{{name}} over time', '{{name}} im Verlauf'],
      noValues: ['No values in this period', 'Keine Werte in diesem Zeitraum'],
      reference: {
        period_mean: ['Daily average', 'Tagesdurchschnitt'],
        first: ['First value', 'Erster Wert'],
        band_centre: ['Usual value', 'Gewohnter Wert'],
        best: ['Best value', 'Bestwert'],
      },
      band: {
        calibrating_one: [
          '{{count}} more value until there is a usual range',
          'Noch {{count}} Wert bis zum gewohnten Bereich',
        ],
        calibrating_other: [
          '{{count}} more values until there is a usual range',
          'Noch {{count}} Werte bis zum gewohnten Bereich',
        ],
        above: [
          'Above the usual range ({{lower}} to {{upper}})',
          'Über dem gewohnten Bereich ({{lower}} bis {{upper}})',
        ],
        inside: [
          'Within the usual range ({{lower}} to {{upper}})',
          'Im gewohnten Bereich ({{lower}} bis {{upper}})',
        ],
        below: [
          'Below the usual range ({{lower}} to {{upper}})',
          'Unter dem gewohnten Bereich ({{lower}} bis {{upper}})',
        ],
      },
      legend: {
        series: ['Values', 'Werte'],
        band: ['Usual range', 'Gewohnter Bereich'],
        outside: ['Outside', 'Außerhalb'],
        rollingMean: ['7-day average', 'Ø 7 Tage'],
        periodMean: ['Average of the bars', 'Ø der Balken'],
        goal: ['Goal', 'Ziel'],
        previous: ['Previous period', 'Vorperiode'],
      },
      comparison: ['{{current}} vs. {{previous}}', '{{current}} gegenüber {{previous}}'],
      noBaseline: ['no comparison', 'kein Vergleich'],
      sleep: {
        deep: ['Deep sleep', 'Tiefschlaf'],
        light: ['Light sleep', 'Leichtschlaf'],
        rem: ['REM', 'REM'],
        awake: ['Awake', 'Wach'],
        counter_one: [
          '{{count}} more night until there is a range',
          'Noch {{count}} Nacht bis zum Bereich',
        ],
        counter_other: [
          '{{count}} more nights until there is a range',
          'Noch {{count}} Nächte bis zum Bereich',
        ],
        phasesOf: [
          'Stages of the night before {{day}}; the usual range is hatched',
          'Phasen der Nacht auf den {{day}}; der gewohnte Bereich ist schraffiert',
        ],
        nightOf: ['Night before {{day}}', 'Nacht auf den {{day}}'],
        noIntervals: [
          'The sleep stages of this night are not available.',
          'Für diese Nacht liegt kein Verlauf der Phasen vor.',
        ],
      },
      tiles: { open: ['Show this measurement', 'Dieses Maß anzeigen'] },
      values: ['All values', 'Alle Werte'],
      more: ['More ({{remaining}})', 'Mehr ({{remaining}})'],
      source: {
        server: ['The day values come from the server.', 'Die Tageswerte kommen vom Server.'],
        mixed: [
          'Older days come from the server, the latest from this computer.',
          'Ältere Tage kommen vom Server, die letzten von diesem Computer.',
        ],
      },
      coverage: {
        mirror: [
          'The data on this computer reaches back only to {{day}}.',
          'Die Daten auf diesem Computer reichen nur bis zum {{day}} zurück.',
        ],
        server: ['Recording began on {{day}}.', 'Die Aufzeichnung begann am {{day}}.'],
      },
      truncated: [
        'Some readings could not be loaded.',
        'Einige Messungen konnten nicht geladen werden.',
      ],
    },
    progress: {
      logEntry: ['Log value', 'Wert eintragen'],
      deleteEntry: ['Delete entry', 'Eintrag löschen'],
      deleteEntryTitle: [
        'Delete this entry of {{metric}}?',
        'Diesen Eintrag für {{metric}} löschen?',
      ],
      deleteEntryConfirm: [
        'The entry of {{value}} is deleted for the client too.',
        'Der Eintrag vom {{value}} wird auch für den Klienten gelöscht.',
      ],
      entryDeleted: ['Entry deleted', 'Eintrag gelöscht'],
      deleteFailed: ['Could not delete: {{error}}', 'Löschen fehlgeschlagen: {{error}}'],
      source: {
        manual: ['Client', 'Klient'],
        trainer: ['Trainer', 'Trainer'],
        survey: ['Survey', 'Fragebogen'],
        habit: ['Habit', 'Gewohnheit'],
        formula: ['Computed', 'Berechnet'],
      },
    },
  },
} satisfies Words;
