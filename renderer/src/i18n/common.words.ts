/*
 * Gives the shared interface texts as pairs, English first and German second, under the one top
 * key `common`. `word-files.ts` gathers the `words` export by the file's ending, and `texts-en.ts`
 * and `texts-de.ts` turn what it found into i18next resources for one language. Keys ending in
 * `_one` and `_other` are plural forms, asked for without the ending: `common.pending` with a
 * count of 3 reads `pending_other`. Names in double braces are filled in by the caller and must be
 * the same in both halves of a pair. Numbers put there pass the formatter of the i18n instance, so
 * 1208 appears as 1.208 in either language.
 */
import type { Words } from '@/i18n/catalogue';

/** Texts that any screen may use. */
export const words = {
  common: {
    save: ['Save', 'Speichern'],
    cancel: ['Cancel', 'Abbrechen'],
    confirm: ['Confirm', 'Bestätigen'],
    close: ['Close', 'Schließen'],
    delete: ['Delete', 'Löschen'],
    remove: ['Remove', 'Entfernen'],
    edit: ['Edit', 'Bearbeiten'],
    search: ['Search', 'Suchen'],
    unfetched: ['Records last fetched on {{date}}', 'Daten zuletzt am {{date}} abgerufen'],
    unfetchedHelp: [
      'What the client has logged since then appears here once there is a connection.',
      'Was der Klient seitdem eingetragen hat, erscheint hier, sobald es eine Verbindung gibt.',
    ],
    create: ['Create', 'Erstellen'],
    copy: ['Copy', 'Kopieren'],
    copied: ['Copied', 'Kopiert'],
    copyFailed: ['Could not copy', 'Kopieren fehlgeschlagen'],
    done: ['Done', 'Fertig'],
    yes: ['Yes', 'Ja'],
    no: ['No', 'Nein'],
    clear: ['Clear', 'Leeren'],
    back: ['Back', 'Zurück'],
    next: ['Next', 'Weiter'],
    uncategorized: ['No category', 'Ohne Kategorie'],
    retry: ['Try again', 'Erneut versuchen'],
    undo: ['Undo', 'Rückgängig'],
    andMore: ['{{names}} and {{count}} more', '{{names}} und {{count}} weitere'],
    failedFor: ['Failed for {{names}}: {{reason}}', 'Fehlgeschlagen für {{names}}: {{reason}}'],
    messages: ['Messages', 'Meldungen'],
    error: ['Could not be loaded', 'Konnte nicht geladen werden'],
    saveFailed: ['Could not save', 'Speichern fehlgeschlagen'],
    noData: ['No data', 'Keine Daten'],
    nothingFound: ['Nothing found', 'Nichts gefunden'],
    loading: ['Loading …', 'Lädt …'],
    online: ['Online', 'Online'],
    offline: ['Offline', 'Offline'],
    syncing: ['Synchronising …', 'Synchronisiere …'],
    pending_one: ['{{count}} change pending', '{{count}} Änderung ausstehend'],
    pending_other: ['{{count}} changes pending', '{{count}} Änderungen ausstehend'],
    unknown: ['Unknown', 'Unbekannt'],
    hasLeft: ['{{name}} (left)', '{{name}} (ausgeschieden)'],
    unknownPerson: ['Unknown person', 'Unbekannte Person'],
    unsavedEditorBlocked: [
      'Save or discard your changes first',
      'Speichere oder verwirf zuerst deine Änderungen',
    ],
    managementEdits: [
      'Only owners and managers can change this.',
      'Das können nur Inhaber und Manager ändern.',
    ],
    fromZero: ['from 0', 'von 0'],
    previousMonth: ['Previous month', 'Vorheriger Monat'],
    nextMonth: ['Next month', 'Nächster Monat'],
    shortDays: ['{{days}}d', '{{days}} T.'],
    dateRange: {
      title: ['Choose a period', 'Zeitraum wählen'],
      last7Days: ['Last 7 days', 'Letzte 7 Tage'],
      last30Days: ['Last 30 days', 'Letzte 30 Tage'],
      last90Days: ['Last 90 days', 'Letzte 90 Tage'],
      yearToDate: ['Year to date', 'Seit Jahresbeginn'],
      allTime: ['All time', 'Gesamter Zeitraum'],
      custom: ['Custom range', 'Eigener Zeitraum'],
      from: ['First day', 'Erster Tag'],
      to: ['Last day', 'Letzter Tag'],
      apply: ['Use these days', 'Diese Tage übernehmen'],
    },
    pagination: {
      label: ['Pages', 'Seiten'],
      range: ['{{from}}–{{to}} of {{total}}', '{{from}}–{{to}} von {{total}}'],
      previous: ['Previous', 'Zurück'],
      next: ['Next', 'Weiter'],
    },
    duplicateWarning: {
      title: ['Does this exist already?', 'Gibt es das schon?'],
      body_one: [
        '{{entityLabel}}: {{count}} similar entry',
        '{{entityLabel}}: {{count}} ähnlicher Eintrag',
      ],
      body_other: [
        '{{entityLabel}}: {{count}} similar entries',
        '{{entityLabel}}: {{count}} ähnliche Einträge',
      ],
      matchPercent: ['{{percent}}%', '{{percent}} %'],
      matchedOn: ['by {{field}}', 'nach {{field}}'],
      field: { name: ['name', 'Name'], email: ['e-mail', 'E-Mail'] },
      dismiss: ['Dismiss', 'Ausblenden'],
    },
    metricDomain: {
      health: ['Health', 'Gesundheit'],
      nutrition: ['Nutrition', 'Ernährung'],
      workout: ['Training', 'Training'],
      supplement: ['Supplements', 'Supplemente'],
      cycle: ['Cycle', 'Zyklus'],
    },
  },
} satisfies Words;

/**
 * Adds to the interface of the catalogue by declaration merging, which leaves no trace at run
 * time. The path has to name the same module as the import above, since an augmentation attaches
 * to the module that it names.
 */
declare module '@/i18n/catalogue' {
  // An interface rather than a type alias, because interfaces of one name merge, so that other
  // modules can add their own member beside this one.
  interface WordFiles {
    /**
     * Takes the type from the object itself, so a key added or renamed above changes the type with
     * it. `satisfies` checks the shape but keeps the exact keys; an annotation with `Words` would
     * have widened them.
     */
    common: typeof words;
  }
}
