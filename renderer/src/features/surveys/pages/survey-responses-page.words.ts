/*
 * Supplies the English and German wording of the responses page, from the tab title and the
 * figures to the empty states.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * There are two empty states: `emptyTitle` and `emptyDesc` say that nothing has come in yet,
 * `templateTitle` and `emptyTemplate` that a template isn't answered itself and where the answers
 * are instead. `{{name}}` in `tabTitle` receives the joined name, so “Anna · Weekly check-in”
 * becomes “Responses: Anna · Weekly check-in”. `answerCount` is chosen by `count`.
 */
export const words = {
  surveys: {
    responsesPage: {
      tabTitle: ['Responses: {{name}}', 'Antworten: {{name}}'],
      responses: ['Submissions', 'Einsendungen'],
      respondents: ['People', 'Personen'],
      completed: ['Answered check-ins', 'Beantwortete Check-ins'],
      duration: ['Average time taken', 'Durchschnittliche Dauer'],
      search: ['Search names and notes', 'Namen und Notizen suchen'],
      anonymous: ['Anonymous', 'Anonym'],
      answerCount_one: ['{{count}} answer', '{{count}} Antwort'],
      answerCount_other: ['{{count}} answers', '{{count}} Antworten'],
      submitted: ['Submitted', 'Eingereicht'],
      pending: ['Begun', 'Begonnen'],
      emptyTitle: ['No responses yet', 'Noch keine Antworten'],
      emptyDesc: [
        'Each submission will appear here, with what changed since the last one.',
        'Hier erscheint jede Einsendung, mit den Änderungen seit der letzten.',
      ],
      templateTitle: [
        'Nobody answers the template itself',
        'Niemand beantwortet die Vorlage selbst',
      ],
      emptyTemplate: [
        'Clients answer their own copy: you will find those responses in their workspace. What came through public links is in the intake inbox.',
        'Klienten beantworten ihre eigene Kopie: Diese Antworten findest du in ihrem Arbeitsbereich. Was über öffentliche Links kam, liegt im Anamnese-Eingang.',
      ],
    },
  },
} satisfies Words;
