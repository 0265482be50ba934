/*
 * Holds the English and German texts of the group form.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  chat: {
    newGroup: {
      create: ['Create group', 'Gruppe erstellen'],
      members: ['Members', 'Mitglieder'],
    },
  },
} satisfies Words;
