/*
 * English and German texts of the sign-out dialog, in that order. i18next picks the plural by
 * `count`: 1 takes `_one`, while 3 takes `_other` and is filled in as the number.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  auth: {
    signOut: ['Sign out', 'Abmelden'],
    signOutQuestion: ['Sign out anyway?', 'Trotzdem abmelden?'],
    signOutLoses_one: [
      'One change has not reached the server. If you sign out now, it is lost.',
      'Eine Änderung hat den Server noch nicht erreicht. Wenn du dich jetzt abmeldest, geht sie verloren.',
    ],
    signOutLoses_other: [
      '{{count}} changes have not reached the server. If you sign out now, they are lost.',
      '{{count}} Änderungen haben den Server noch nicht erreicht. Wenn du dich jetzt abmeldest, gehen sie verloren.',
    ],
  },
} satisfies Words;
