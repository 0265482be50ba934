/*
 * Supplies the English and German wording for the survey list and for terms that other survey
 * views use as well. The client panel, for instance, takes `surveys.noSurveys` from here, while
 * the list page takes `surveys.companyList.noMatch` from the words of that panel. A key can
 * therefore be in use far from the page it is listed with, so search the whole feature before
 * removing one.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `questionCount` and `pageCount` need a `count` from the caller: 1 gives “1 question”, 0 and 2
 * give “0 questions” and “2 questions”. `$t(common.recycled)` is i18next nesting: the text of that
 * other key is put in its place, in the same language, so the key has to exist there. `{{name}}`
 * has to keep its name in both languages.
 */
export const words = {
  surveys: {
    draft: ['Draft', 'Entwurf'],
    published: ['Published', 'Veröffentlicht'],
    archived: ['Archived', 'Archiviert'],
    recurring: ['Recurring', 'Wiederkehrend'],
    noSurveys: ['No surveys', 'Keine Fragebögen'],
    searchPlaceholder: ['Search surveys', 'Fragebögen suchen'],
    questionCount_one: ['{{count}} question', '{{count}} Frage'],
    questionCount_other: ['{{count}} questions', '{{count}} Fragen'],
    pageCount_one: ['{{count}} page', '{{count}} Seite'],
    pageCount_other: ['{{count}} pages', '{{count}} Seiten'],
    fields: {
      name: ['Name', 'Name'],
      nameRequired: ['Name (required)', 'Name (Pflichtfeld)'],
      namePlaceholder: ['Weekly check-in', 'Wochenrückblick'],
      description: ['Description', 'Beschreibung'],
      descriptionPlaceholder: ['What this survey is for', 'Wofür dieser Fragebogen da ist'],
      type: ['Type', 'Art'],
    },
    validation: {
      nameRequired: ['Enter a name.', 'Gib einen Namen ein.'],
      nameTooLong100: ['Use at most 100 characters.', 'Verwende höchstens 100 Zeichen.'],
    },
    sidebar: { all: ['All surveys', 'Alle Fragebögen'] },
    list: {
      new: ['New survey', 'Neuer Fragebogen'],
      intakeLink: ['Create intake link', 'Anamnese-Link erstellen'],
      allTypes: ['All types', 'Alle Arten'],
      allStatuses: ['Any status', 'Jeder Status'],
      questions: ['Questions', 'Fragen'],
      pages: ['Pages', 'Seiten'],
      actions: ['Actions', 'Aktionen'],
      viewResponses: ['View responses', 'Antworten ansehen'],
      duplicate: ['Duplicate', 'Duplizieren'],
      publish: ['Publish', 'Veröffentlichen'],
      unpublish: ['Unpublish', 'Zurückziehen'],
      unpublished: [
        'Public links to “{{name}}” won’t work until it is published again. Clients keep their copies.',
        'Öffentliche Links zu „{{name}}“ funktionieren erst nach dem nächsten Veröffentlichen wieder. Klienten behalten ihre Kopien.',
      ],
      emptyDesc: [
        'Create a survey for check-ins, onboarding or feedback.',
        'Erstelle einen Fragebogen für Check-ins, den Einstieg oder Rückmeldungen.',
      ],
      deleteMessage: [
        '$t(common.recycled) Its public links will stop working. Clients keep their copies.',
        '$t(common.recycled) Seine öffentlichen Links funktionieren nicht mehr. Klienten behalten ihre Kopien.',
      ],
    },
  },
} satisfies Words;
