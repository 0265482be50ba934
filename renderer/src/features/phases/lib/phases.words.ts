/*
 * Holds the texts of the phase feature, each as a pair with English first and German second. The
 * nesting forms the dotted key that the components pass to `t`, such as `phases.picker.label`.
 * Names in double braces are filled in from the values passed along with the key, so both
 * languages must spell them the same. The endings `_one` and `_other` are plural forms: callers
 * ask for `outcomeCount` with a `count`, and i18next picks the ending.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Some keys are put together at run time, so a search for the full key does not find their use.
 * The problems that `phaseProblem` returns, such as `endBeforeStart`, are looked up under
 * `phases.form`, and the picker adds `optionActive`, `optionUpcoming` or `optionPast` to its own
 * prefix. Rename both sides together. The error text under `clients.phases` is used by the phase
 * picker too. `satisfies` checks the shape and still keeps the exact keys in the type.
 */
export const words = {
  phases: {
    searchTemplates: ['Search phases', 'Phasen suchen'],
    noMatchTitle: ['No phase found', 'Keine Phase gefunden'],
    noMatchDesc: ['Try another part of its name.', 'Versuch es mit einem anderen Teil des Namens.'],
    sidebar: {
      allTemplates: ['All templates', 'Alle Vorlagen'],
    },
    list: {
      title: ['Phase templates', 'Phasenvorlagen'],
      new: ['New template', 'Neue Vorlage'],
      newName: ['New phase', 'Neue Phase'],
      emptyTitle: ['No phase templates here', 'Hier gibt es keine Phasenvorlagen'],
      emptyDesc: [
        'Keep the blocks that you use often, and start them for any client.',
        'Halte häufige Blöcke fest und starte sie für beliebige Klienten.',
      ],
      outcomeCount_one: ['{{count}} outcome', '{{count}} Zielergebnis'],
      outcomeCount_other: ['{{count}} outcomes', '{{count}} Zielergebnisse'],
      deleteTooltip: ['Delete template', 'Vorlage löschen'],
      deleteMessage: [
        '“{{name}}” is deleted for good. Phases started from it stay.',
        '„{{name}}“ wird endgültig gelöscht. Daraus gestartete Phasen bleiben.',
      ],
    },
    editor: {
      loadFailedTitle: ['The template could not be opened', 'Die Vorlage ließ sich nicht öffnen'],
      templateNotFound: ['This template no longer exists.', 'Diese Vorlage gibt es nicht mehr.'],
      untitled: ['Untitled', 'Ohne Namen'],
      saving: ['Saving …', 'Wird gespeichert …'],
      saved: ['Template saved', 'Vorlage gespeichert'],
      saveFailed: ['The template could not be saved.', 'Die Vorlage ließ sich nicht speichern.'],
    },
    form: {
      name: ['Name', 'Name'],
      intent: ['Intent', 'Schwerpunkt'],
      startDate: ['Start', 'Beginn'],
      endDate: ['End', 'Ende'],
      colorHint: ['Colour', 'Farbe'],
      notes: ['Notes', 'Notizen'],
      outcomes: ['Target outcomes', 'Zielergebnisse'],
      outcomeKey: ['Outcome', 'Ergebnis'],
      outcomeValue: ['Change', 'Veränderung'],
      addOutcome: ['Add outcome', 'Ergebnis hinzufügen'],
      removeOutcome: ['Remove outcome', 'Ergebnis entfernen'],
      isTemplate: ['Keep in my template library', 'In meiner Vorlagenbibliothek führen'],
      nameRequired: ['Enter a name.', 'Gib einen Namen ein.'],
      startRequired: ['Enter a start date.', 'Gib ein Startdatum ein.'],
      endBeforeStart: ['The end is before the start.', 'Das Ende liegt vor dem Beginn.'],
      outcomeIncomplete: [
        'Every outcome needs a name and a number.',
        'Jedes Ergebnis braucht einen Namen und eine Zahl.',
      ],
      outcomeRepeated: [
        'Two outcomes have the same name.',
        'Zwei Ergebnisse haben denselben Namen.',
      ],
    },
    picker: {
      label: ['Phase', 'Phase'],
      unphased: ['No phase', 'Keine Phase'],
      optionActive: ['{{name}} · {{intent}} (active)', '{{name}} · {{intent}} (aktiv)'],
      optionUpcoming: ['{{name}} · {{intent}} (upcoming)', '{{name}} · {{intent}} (geplant)'],
      optionPast: ['{{name}} · {{intent}} (ended)', '{{name}} · {{intent}} (beendet)'],
      // It hasn't arrived yet, or was deleted.
      optionUnknown: ['Phase not available', 'Phase nicht verfügbar'],
      bindFailed: ['The phase could not be changed.', 'Die Phase ließ sich nicht ändern.'],
    },
  },
  clients: {
    phases: {
      loadError: ['The phases could not be loaded.', 'Die Phasen ließen sich nicht laden.'],
    },
  },
} satisfies Words;
