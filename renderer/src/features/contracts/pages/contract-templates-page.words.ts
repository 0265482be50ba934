/*
 * Holds the wording for the contract templates: the list, the editor, the panel that applies a
 * template and the dialogs on deleting and discarding. Each entry is an English text followed by
 * its German one, and both must carry the same placeholders, since the caller passes one set of
 * values for either language.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * i18next picks between the endings `_one` and `_other` by `count`, and callers name the key
 * without the ending: `goalCount` with 1 gives “1 goal”, with 3 “3 goals”. Renaming one of a pair
 * breaks that choice. Names in double braces, such as `{{name}}` and `{{goals}}`, are filled in
 * from the values passed to `t`, so they have to match those exactly.
 */
export const words = {
  contracts: {
    templates: {
      subtitle: [
        'Contracts with their goals and fields, ready to apply',
        'Verträge mit Zielen und Feldern, fertig zum Anwenden',
      ],
      new: ['New template', 'Neue Vorlage'],
      back: ['All templates', 'Alle Vorlagen'],
      emptyTitle: ['No templates here', 'Keine Vorlagen hier'],
      emptyBody: [
        'A template creates a contract with its goals in one step.',
        'Eine Vorlage erstellt einen Vertrag samt Zielen in einem Schritt.',
      ],
      days_one: ['{{count}} day', '{{count}} Tag'],
      days_other: ['{{count}} days', '{{count}} Tage'],
      goalCount_one: ['{{count}} goal', '{{count}} Ziel'],
      goalCount_other: ['{{count}} goals', '{{count}} Ziele'],
      delete: ['Delete template', 'Vorlage löschen'],
      deleteMessage: [
        '“{{name}}” is deleted for good. Contracts made from it stay.',
        '„{{name}}“ wird endgültig gelöscht. Daraus erstellte Verträge bleiben.',
      ],
      duration: ['Duration in days', 'Laufzeit in Tagen'],
      durationInvalid: ['Enter a whole number of days.', 'Gib eine ganze Zahl von Tagen ein.'],
      goalIncomplete: [
        'Every goal needs a metric, a title and a target.',
        'Jedes Ziel braucht einen Messwert, einen Titel und einen Zielwert.',
      ],
      discardTitle: ['Discard your changes?', 'Änderungen verwerfen?'],
      discardMessage: [
        'This template has unsaved changes.',
        'Diese Vorlage hat ungespeicherte Änderungen.',
      ],
      applyHeading: ['Create a contract', 'Vertrag erstellen'],
      applyToClient: ['Apply to client', 'Auf einen Klienten anwenden'],
      saveFirst: [
        'Save the template before you apply it.',
        'Speichere die Vorlage, bevor du sie anwendest.',
      ],
      consentUnknown: [
        'It is not yet known which goals will be locked.',
        'Welche Ziele gesperrt sein werden, lässt sich noch nicht sagen.',
      ],
      willBeLocked: [
        'Locked until the client shares the data: {{goals}}',
        'Gesperrt, bis der Klient die Daten teilt: {{goals}}',
      ],
    },
  },
} satisfies Words;
