/*
 * Holds the English and German texts of the file list, its downloads and the question before a
 * removal.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The panel's test searches for part of the English mayRemain, “document itself may remain on the
 * server”, so rewording it means changing the test as well.
 */
export const words = {
  clients: {
    files: {
      upload: ['Upload file', 'Datei hochladen'],
      download: ['Download', 'Herunterladen'],
      downloading: ['Downloading, {{percent}}%', 'Wird geladen, {{percent}} %'],
      saved: ['Saved as {{path}}', 'Gespeichert als {{path}}'],
      empty: ['No files yet', 'Noch keine Dateien'],
      emptyHint: [
        'Reports, forms and other documents of this client.',
        'Befunde, Formulare und andere Dokumente dieses Klienten.',
      ],
      removeQuestion: ['Remove “{{name}}” from the list?', '„{{name}}“ aus der Liste nehmen?'],
      mayRemain: [
        'It disappears for everybody. The document itself may remain on the server.',
        'Die Datei verschwindet für alle. Das Dokument selbst kann auf dem Server bleiben.',
      ],
    },
  },
} satisfies Words;
