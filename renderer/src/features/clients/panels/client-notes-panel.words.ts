/*
 * Holds the wording of the notes panel, its form and its cards, each leaf being the English text
 * followed by the German one.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The tests find buttons and the text field by these texts through their keys, so the wording may
 * change freely but a renamed key has to be changed there too. The {{max}} in contentTooLong must
 * appear in both languages to be filled in.
 */
export const words = {
  clients: {
    notes: {
      add: ['Add note', 'Notiz hinzufügen'],
      empty: ['No notes yet', 'Noch keine Notizen'],
      emptyHint: [
        'What you and your team should remember about this client.',
        'Was du und dein Team über diesen Klienten wissen sollt.',
      ],
      content: ['Note', 'Notiz'],
      contentPlaceholder: ['What should be remembered?', 'Was soll festgehalten werden?'],
      contentRequired: ['Write something first', 'Schreib zuerst etwas'],
      contentTooLong: ['At most {{max}} characters', 'Höchstens {{max}} Zeichen'],
      category: ['Category', 'Kategorie'],
      categoryNone: ['No category', 'Keine Kategorie'],
      pin: ['Pin', 'Anheften'],
      unpin: ['Unpin', 'Lösen'],
      pinned: ['Pinned', 'Angeheftet'],
      editNote: ['Edit note', 'Notiz bearbeiten'],
      editUnavailable: [
        'This note has been deleted in the meantime. You can still copy your text.',
        'Diese Notiz wurde inzwischen gelöscht. Deinen Text kannst du noch kopieren.',
      ],
      deleteNote: ['Delete note', 'Notiz löschen'],
      deleteQuestion: ['Delete this note for good?', 'Diese Notiz endgültig löschen?'],
    },
  },
} satisfies Words;
