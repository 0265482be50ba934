/*
 * Texts of the keyboard shortcuts page, each an English and a German one in that order. The page
 * reads the headings and the search texts by fixed keys, but takes the keys of categories and
 * actions from the shortcut list.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * An entry that the shortcut list refers to has to be renamed in both places, as the page passes
 * those keys on unread. The {{query}} in noMatch is filled with the typed text and has to stand in
 * both languages under that name. Both texts of an entry may be equal, as with 'Tabs'.
 */
export const words = {
  settings: {
    keyboard: {
      title: ['Keyboard shortcuts', 'Tastenkürzel'],
      subtitle: ['The most important shortcuts', 'Die wichtigsten Kürzel'],
      searchPlaceholder: ['Search action or key', 'Aktion oder Taste suchen'],
      noMatch: ['No shortcut matches “{{query}}”', 'Kein Kürzel passt zu „{{query}}“'],
      tip: [
        'Tip: the command palette reaches every place and action by its name.',
        'Tipp: Die Befehlspalette erreicht jeden Ort und jede Aktion über den Namen.',
      ],
      categories: {
        navigation: ['Navigation', 'Navigation'],
        tabs: ['Tabs', 'Tabs'],
        editing: ['Editing', 'Bearbeiten'],
      },
      actions: {
        cmdPalette: ['Open the command palette', 'Befehlspalette öffnen'],
        search: ['Search everything', 'Alles durchsuchen'],
        toggleSidebar: ['Show or hide the sidebar', 'Seitenleiste ein- oder ausblenden'],
        toggleRightSidebar: [
          'Show or hide the right sidebar',
          'Rechte Seitenleiste ein- oder ausblenden',
        ],
        toggleBottomPanel: [
          'Show or hide the bottom panel',
          'Unteren Bereich ein- oder ausblenden',
        ],
        closeTab: ['Close the tab', 'Tab schließen'],
        nextTab: ['Next tab', 'Nächster Tab'],
        prevTab: ['Previous tab', 'Vorheriger Tab'],
        nextTabAlt: ['Next tab (arrow key)', 'Nächster Tab (Pfeiltaste)'],
        prevTabAlt: ['Previous tab (arrow key)', 'Vorheriger Tab (Pfeiltaste)'],
        undo: ['Undo', 'Rückgängig'],
        redo: ['Redo', 'Wiederholen'],
        selectAll: ['Select all', 'Alles auswählen'],
        copy: ['Copy', 'Kopieren'],
        paste: ['Paste', 'Einfügen'],
        cut: ['Cut', 'Ausschneiden'],
      },
    },
  },
} satisfies Words;
