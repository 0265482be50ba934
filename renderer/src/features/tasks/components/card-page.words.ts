import type { Words } from '@/i18n/catalogue';

export const words = {
  tasks: {
    sidebar: {
      epics: ['Epics', 'Epics'],
      smartLists: ['Smart lists', 'Smarte Listen'],
      customFields: ['Custom fields', 'Eigene Felder'],
      timeline: ['Timeline', 'Zeitleiste'],
    },
    form: {
      readOnlyHint: [
        'Owners and managers maintain these.',
        'Inhaber und Manager pflegen diese Einträge.',
      ],
      empty: ['Nothing here yet', 'Noch keine Einträge'],
    },
    epics: {
      createEpic: ['Create epic', 'Epic anlegen'],
      endDate: ['End', 'Ende'],
      endBeforeStart: ['The end is before the start.', 'Das Ende liegt vor dem Beginn.'],
      progress: [
        '{{done}} of {{total}} done · {{percent}} %',
        '{{done}} von {{total}} erledigt · {{percent}} %',
      ],
      status: {
        active: ['Active', 'Aktiv'],
        completed: ['Completed', 'Abgeschlossen'],
        archived: ['Archived', 'Archiviert'],
      },
    },
    smartLists: {
      create: ['Create smart list', 'Smarte Liste anlegen'],
      shared: ['Shared', 'Geteilt'],
      apply: ['Apply', 'Anwenden'],
      onlyOverdue: ['Only overdue tasks', 'Nur überfällige Aufgaben'],
    },
    templates: {
      createTemplate: ['Create template', 'Vorlage anlegen'],
      category: ['Category', 'Kategorie'],
      public: ['Public', 'Öffentlich'],
      selected: ['Selected', 'Ausgewählt'],
      use: ['Create task', 'Aufgabe erstellen'],
      used: ['Used {{times}}×', '{{times}}× verwendet'],
    },
    timeline: {
      earlier: ['Earlier', 'Früher'],
      later: ['Later', 'Später'],
      zoom: ['Period', 'Zeitraum'],
      days: ['{{days}} days', '{{days}} Tage'],
      outsideRange: ['Outside this period', 'Außerhalb des Zeitraums'],
      noDatesSet: ['No dates set', 'Kein Datum gesetzt'],
    },
    customFields: {
      create: ['Create field', 'Feld anlegen'],
      filterTasks: ['Tasks', 'Aufgaben'],
      filterEpics: ['Epics', 'Epics'],
      filterClients: ['Clients', 'Kunden'],
      filterContracts: ['Contracts', 'Verträge'],
      key: ['Key', 'Schlüssel'],
      group: ['Group', 'Gruppe'],
      type: ['Type', 'Typ'],
      options: ['Choices, one per line', 'Auswahlwerte, einer pro Zeile'],
      required: ['Required', 'Pflichtfeld'],
      visible: ['Visible', 'Sichtbar'],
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

declare module '@/i18n/catalogue' {
  interface WordFiles {
    taskCardPage: typeof words;
  }
}
