/*
 * Holds the survey form's texts as pairs, English first and German second. Names in double braces
 * are filled from the options given to t, so number 3 turns pageN into "Page 3". The keys are what
 * the form's components look up.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  surveys: {
    form: {
      noSchema: ['This survey has no form yet.', 'Dieser Fragebogen hat noch kein Formular.'],
      pageN: ['Page {{number}}', 'Seite {{number}}'],
      pageNotAsked: [
        'This page was skipped because of earlier answers.',
        'Diese Seite wurde wegen früherer Antworten übersprungen.',
      ],
      untitled: ['Untitled question', 'Frage ohne Titel'],
      required: ['Required', 'Pflichtfrage'],
      notAsked: ['Not asked', 'Nicht gefragt'],
      notAskedCondition: ['only if {{condition}}', 'nur wenn {{condition}}'],
      noAnswer: ['No answer', 'Keine Antwort'],
      noMedia: ['No file attached', 'Keine Datei angehängt'],
      file: ['File', 'Datei'],
      openFile: ['Open', 'Öffnen'],
    },
  },
} satisfies Words;
