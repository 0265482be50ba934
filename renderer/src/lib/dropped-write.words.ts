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
    replacedOf: [
      '{{record}}: a plan that {{colleague}} has assigned has taken its place.',
      '{{record}}: Ein Plan, den {{colleague}} zugewiesen hat, ist an seine Stelle getreten.',
    ],
    assignedTwice: [
      '{{record}}: {{colleague}} has assigned the same, so it is there twice.',
      '{{record}}: {{colleague}} hat dasselbe zugewiesen, es ist nun doppelt da.',
    ],
    openClient: ['Open client', 'Klient öffnen'],
  },
} satisfies Words;
