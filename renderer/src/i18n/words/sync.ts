import type { Words } from '../catalogue';

export const sync = {
  writeDropped: [
    'A change could not be saved. {{reason}}',
    'Eine Änderung konnte nicht gespeichert werden. {{reason}}',
  ],
} satisfies Words;
