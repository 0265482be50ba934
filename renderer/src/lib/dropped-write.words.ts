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
      '{{record}}: a plan that was assigned later has taken its place.',
      '{{record}}: Ein später zugewiesener Plan ist an seine Stelle getreten.',
    ],
  },
} satisfies Words;
