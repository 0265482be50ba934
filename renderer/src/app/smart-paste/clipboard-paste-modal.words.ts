/*
 * Texts of the paste dialog, each a pair of English and German. The keys are addressed by computed
 * paths, so renaming one here also means changing the code that builds the path.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `kinds` needs one entry per clipboard content type, since the dialog looks up
 * `smartPaste.kinds.` plus the type. The groups in `actions` are fetched as whole objects and
 * spread into a paste action, so they must keep the names `label` and `description`. `{{name}}` in
 * `openClient` is filled with the client's display name, or with the e-mail address if there is
 * none.
 */
export const words = {
  smartPaste: {
    title: ['Smart paste', 'Intelligent einfügen'],
    openClient: ['Open {{name}}', '{{name}} öffnen'],
    exerciseLibrary: ['Exercise library', 'Übungsbibliothek'],
    kinds: {
      email: ['An e-mail address', 'Eine E-Mail-Adresse'],
      multiple_emails: ['Several e-mail addresses', 'Mehrere E-Mail-Adressen'],
      tabular: ['A table', 'Eine Tabelle'],
      exercise_like: ['A list of exercises', 'Eine Liste von Übungen'],
      text: ['Text', 'Text'],
      empty: ['Nothing', 'Nichts'],
    },
    actions: {
      noClient: {
        label: ['Open client', 'Klient öffnen'],
        description: [
          'None of your clients has such an address',
          'Keiner deiner Klienten hat eine solche Adresse',
        ],
      },
      copyEmails: {
        label: ['Copy the addresses only', 'Nur die Adressen kopieren'],
        description: ['Without names and duplicates', 'Ohne Namen und Dubletten'],
      },
      copyLines: {
        label: ['Copy as plain lines', 'Als einfache Zeilen kopieren'],
        description: [
          'One entry per line, for a note or a message',
          'Eine Zeile je Eintrag, für eine Notiz oder Nachricht',
        ],
      },
      templates: {
        label: ['Open workout templates', 'Trainingsvorlagen öffnen'],
        description: [
          'Build a template from these exercises',
          'Eine Vorlage aus diesen Übungen bauen',
        ],
      },
      exercises: {
        label: ['Open the exercise library', 'Übungsbibliothek öffnen'],
        description: ['Look these exercises up', 'Diese Übungen nachschlagen'],
      },
    },
  },
} satisfies Words;
