import type { Words } from '@/i18n/catalogue';

export const words = {
  sync: {
    writeDropped: [
      'A change could not be saved. {{reason}}',
      'Eine Änderung konnte nicht gespeichert werden. {{reason}}',
    ],
    writeDroppedOf: [
      '{{record}}: a change could not be saved. {{reason}}',
      '{{record}}: Eine Änderung konnte nicht gespeichert werden. {{reason}}',
    ],
    assignedTwice: [
      '{{record}}: already assigned by {{colleague}} when you assigned yours. Check which one should stay.',
      '{{record}}: Schon vor dir von {{colleague}} zugewiesen. Prüfe, was bleiben soll.',
    ],
    openClient: ['Open client', 'Klient öffnen'],
  },
} satisfies Words;
