/*
 * Holds the notice's texts as pairs, English first and German second. The two failure texts are
 * whole sentences, as the notice puts the reason after them with a space between.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  editorNotice: {
    deleted: [
      'This was deleted, or is no longer available to you. You are looking at its last version.',
      'Dies wurde gelöscht oder ist für dich nicht mehr verfügbar. Du siehst den letzten Stand.',
    ],
    saveFailed: [
      'Your changes are not saved yet.',
      'Deine Änderungen sind noch nicht gespeichert.',
    ],
    refreshFailed: [
      'The current state could not be loaded.',
      'Der aktuelle Stand konnte nicht geladen werden.',
    ],
    discard: ['Discard changes', 'Änderungen verwerfen'],
  },
} satisfies Words;
