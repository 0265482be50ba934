import type { Words } from '@/i18n/catalogue';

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
      deleteQuestion: ['Delete this file for good?', 'Diese Datei endgültig löschen?'],
    },
  },
} satisfies Words;
