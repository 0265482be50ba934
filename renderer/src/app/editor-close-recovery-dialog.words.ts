/*
 * Holds the English and German texts of the dialog for unsaved drafts, in that order in each pair.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Checked with satisfies instead of a type annotation, so that the exact keys stay known to the
 * type system. The keys have to match those the dialog passes to t.
 */
export const words = {
  common: {
    unsavedDraftTitle: ['Unsaved changes', 'Ungespeicherte Änderungen'],
    unsavedDraftDescription: [
      'These changes are not saved yet. Go back to finish them, or copy them before you discard them.',
      'Diese Änderungen sind noch nicht gespeichert. Geh zurück, um sie abzuschließen, oder kopiere sie, bevor du sie verwirfst.',
    ],
    unsavedDraftCopy: ['Copy', 'Kopieren'],
    unsavedDraftCopied: ['Copied', 'Kopiert'],
    unsavedDraftCopyFailed: [
      'The changes could not be copied.',
      'Die Änderungen konnten nicht kopiert werden.',
    ],
    unsavedDraftDiscardClose: ['Discard and close', 'Verwerfen und schließen'],
    unsavedDraftChanged: [
      'A draft has changed in the meantime and was kept. Cancel to look at it.',
      'Ein Entwurf hat sich inzwischen geändert und bleibt erhalten. Brich ab, um ihn anzusehen.',
    ],
  },
} satisfies Words;
