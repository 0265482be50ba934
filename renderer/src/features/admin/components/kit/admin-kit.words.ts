/*
 * Holds the texts shared by the administration pages, each as a pair with English first and German
 * second. Components reach them by path, such as `admin.shell.selectAll`; `{{count}}` is filled in
 * when the text is looked up.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  admin: {
    shell: {
      selectedCount: ['{{count}} selected', '{{count}} ausgewählt'],
      clearSelection: ['Clear selection', 'Auswahl aufheben'],
      selectAll: ['Select all', 'Alle auswählen'],
      selectRow: ['Select row', 'Zeile auswählen'],
      actions: ['Actions', 'Aktionen'],
    },
    common: {
      loading: ['Loading …', 'Lädt …'],
      saveChanges: ['Save changes', 'Änderungen speichern'],
      saving: ['Saving …', 'Wird gespeichert …'],
      saved: ['Saved', 'Gespeichert'],
      all: ['All', 'Alle'],
      role: ['Role', 'Rolle'],
      noMatchHint: [
        'Try another search or filter.',
        'Versuche eine andere Suche oder einen anderen Filter.',
      ],
    },
  },
} satisfies Words;
