/*
 * Holds the English and German texts for the pages around tasks: epics, smart lists, templates,
 * the timeline and custom fields, together with their sidebar names. Each entry is a pair with
 * English first and German second, and its place in the nesting gives the key that components pass
 * to `t`. For example, `tasks.form.empty` is the title that the card page shows when there is
 * nothing yet. Some keys are put together at run time from a value, so renaming one here can break
 * a lookup that a text search for the full key does not find.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Names in double braces are filled in by the caller and must be spelled alike in both languages.
 * With done 3, total 4 and percent 75, `epics.progress` reads "3 of 4 done · 75%" in English and
 * "3 von 4 erledigt · 75 %" in German. The names under `customFields.types` and
 * `customFields.targets` are the values of the field form themselves, such as `client_contract`,
 * so a new type or target needs an entry here. `satisfies` checks the shape against `Words` and
 * still keeps the exact keys in the type, which an annotation would widen.
 */
export const words = {
  tasks: {
    sidebar: {
      epics: ['Epics', 'Epics'],
      smartLists: ['Smart lists', 'Smarte Listen'],
      customFields: ['Custom fields', 'Eigene Felder'],
      templateFolders: ['Template folders', 'Vorlagenordner'],
      timeline: ['Timeline', 'Zeitleiste'],
    },
    form: {
      empty: ['Nothing here yet', 'Noch keine Einträge'],
    },
    epics: {
      createEpic: ['Create epic', 'Epic erstellen'],
      empty: [
        'An epic groups tasks under a larger goal.',
        'Ein Epic bündelt Aufgaben zu einem größeren Ziel.',
      ],
      titlePlaceholder: ['What is to be achieved', 'Was erreicht werden soll'],
      descriptionPlaceholder: ['What belongs to it', 'Was dazugehört'],
      endDate: ['End', 'Ende'],
      period: {
        both: ['{{start}} – {{end}}', '{{start}} – {{end}}'],
        from: ['from {{start}}', 'ab {{start}}'],
        until: ['until {{end}}', 'bis {{end}}'],
      },
      progress: [
        '{{done}} of {{total}} done · {{percent}}%',
        '{{done}} von {{total}} erledigt · {{percent}} %',
      ],
      status: {
        active: ['Active', 'Aktiv'],
        completed: ['Completed', 'Abgeschlossen'],
        archived: ['Archived', 'Archiviert'],
      },
    },
    smartLists: {
      create: ['Create smart list', 'Smarte Liste erstellen'],
      empty: [
        'A smart list saves filters for the tasks.',
        'Eine smarte Liste speichert Filter für die Aufgaben.',
      ],
      deleteAriaLabel: ['Delete {{name}}', '{{name}} löschen'],
      deleteConfirmTitle: ['Delete smart list', 'Smarte Liste löschen'],
      deleteConfirmMessage: [
        'Delete “{{name}}” for good? Its tasks stay.',
        '„{{name}}“ endgültig löschen? Die Aufgaben bleiben erhalten.',
      ],
      shared: ['Shared', 'Geteilt'],
      apply: ['Apply', 'Anwenden'],
      onlyOverdue: ['Only overdue tasks', 'Nur überfällige Aufgaben'],
    },
    templates: {
      createTemplate: ['Create template', 'Vorlage erstellen'],
      empty: [
        'A template creates a frequent task with one click.',
        'Eine Vorlage erstellt eine häufige Aufgabe mit einem Klick.',
      ],
      readOnlyHint: [
        'Owners and managers write templates. You can create a task from any of them.',
        'Inhaber und Manager schreiben Vorlagen. Du kannst aus jeder eine Aufgabe erstellen.',
      ],
      namePlaceholder: ['Title of the task', 'Titel der Aufgabe'],
      descriptionPlaceholder: ['What is to be done', 'Was zu tun ist'],
      categoryPlaceholder: ['For example onboarding', 'Zum Beispiel Onboarding'],
      noPriority: ['Default (medium)', 'Standard (mittel)'],
      category: ['Category', 'Kategorie'],
      public: ['Public', 'Öffentlich'],
      publicHint: [
        'The whole team can use every template.',
        'Das ganze Team kann jede Vorlage verwenden.',
      ],
      selected: ['Selected', 'Ausgewählt'],
      use: ['Create task', 'Aufgabe erstellen'],
      used: ['Used {{times}}×', '{{times}}× verwendet'],
    },
    timeline: {
      earlier: ['Earlier', 'Früher'],
      later: ['Later', 'Später'],
      days: ['{{days}} days', '{{days}} Tage'],
      outsideRange: ['Outside this period', 'Außerhalb des Zeitraums'],
      noDatesSet: ['No dates set', 'Kein Datum gesetzt'],
      emptyHint: [
        'Tasks appear here as bars, from their start to their due date.',
        'Aufgaben erscheinen hier als Balken, vom Beginn bis zur Fälligkeit.',
      ],
    },
    customFields: {
      create: ['Create field', 'Feld erstellen'],
      deleteMessage: [
        'Delete “{{name}}”? What was entered in this field is lost with it.',
        '„{{name}}“ löschen? Was in dieses Feld eingetragen wurde, geht damit verloren.',
      ],
      empty: [
        'Custom fields add what you need to tasks, epics, clients and contracts.',
        'Eigene Felder ergänzen Aufgaben, Epics, Klienten und Verträge.',
      ],
      readOnlyHint: [
        'Owners and managers define fields. You can fill in their values.',
        'Inhaber und Manager legen Felder an. Du kannst ihre Werte eintragen.',
      ],
      appliesTo: ['Applies to', 'Gilt für'],
      hidden: ['Hidden', 'Ausgeblendet'],
      targets: {
        task: ['Tasks', 'Aufgaben'],
        epic: ['Epics', 'Epics'],
        client: ['Client profiles', 'Klientenprofile'],
        client_contract: ['Client contracts', 'Klientenverträge'],
      },
      filterTasks: ['Tasks', 'Aufgaben'],
      filterEpics: ['Epics', 'Epics'],
      filterClients: ['Clients', 'Klienten'],
      filterContracts: ['Contracts', 'Verträge'],
      key: ['Key', 'Schlüssel'],
      group: ['Group', 'Gruppe'],
      options: ['Choices, one per line', 'Auswahlwerte, einer pro Zeile'],
      required: ['Required', 'Pflichtfeld'],
      visible: ['Visible', 'Sichtbar'],
      noTarget: ['Choose what the field applies to.', 'Wähle, wofür das Feld gilt.'],
      noOptions: ['Enter at least one choice.', 'Gib mindestens einen Wert ein.'],
      invalidKey: [
        'Use an unused key of small letters, digits and underscores.',
        'Verwende einen freien Schlüssel aus Kleinbuchstaben, Ziffern und Unterstrichen.',
      ],
      types: {
        text: ['Text', 'Text'],
        number: ['Number', 'Zahl'],
        date: ['Date', 'Datum'],
        boolean: ['Yes or no', 'Ja oder nein'],
        select: ['Choice', 'Auswahl'],
      },
    },
  },
} satisfies Words;
