/*
 * Texts about changes that did not reach the server. `writeDropped` expects a `reason`, and
 * `unsent.count` a `count`.
 */
import type { Words } from '../catalogue';

export const sync = {
  writeDropped: [
    'A change could not be saved. {{reason}}',
    'Eine Änderung konnte nicht gespeichert werden. {{reason}}',
  ],
  unsent: {
    count_one: ['{{count}} change not sent', '{{count}} Änderung nicht gesendet'],
    count_other: ['{{count}} changes not sent', '{{count}} Änderungen nicht gesendet'],
  },
} satisfies Words;
