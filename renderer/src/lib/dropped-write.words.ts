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
    writesDropped: ['Could not be saved: {{records}}', 'Nicht gespeichert: {{records}}'],
    messageNotSent: ['{{record}}: not sent. {{reason}}', '{{record}}: Nicht gesendet. {{reason}}'],
    waitedTooLong: [
      'It waited to be sent for more than 5 days.',
      'Das hat mehr als 5 Tage auf den Versand gewartet.',
    ],
  },
} satisfies Words;
