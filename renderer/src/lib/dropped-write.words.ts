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
  },
} satisfies Words;
