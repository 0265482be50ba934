/*
 * English and German texts for the tab bar, its context menu and the tear-off hint. The bar fills
 * `{{keys}}` with the formatted shortcut, so the placeholder must stay in both languages. The
 * `shell` branch also exists in the editor host's texts, with other keys below it.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  layout: {
    pinTab: ['Pin', 'Anheften'],
    unpinTab: ['Unpin', 'Lösen'],
    popOut: ['Open in a new window', 'In neuem Fenster öffnen'],
    closeTab: ['Close tab', 'Tab schließen'],
    closeOtherTabs: ['Close others', 'Andere schließen'],
    closeAllTabs: ['Close all', 'Alle schließen'],
    tearOffHint: ['Release to open in a new window', 'Loslassen öffnet ein neues Fenster'],
  },
  shell: {
    tabBar: {
      openTabs: ['Open tabs', 'Offene Tabs'],
      noOpenTabs: ['No open tabs', 'Keine offenen Tabs'],
      commandPaletteHint: [
        '{{keys}} finds clients and commands',
        '{{keys}} findet Klienten und Befehle',
      ],
      tabActions: ['Tab actions', 'Tab-Aktionen'],
      pinned: ['Pinned', 'Angeheftet'],
      unsaved: ['Unsaved changes', 'Ungespeicherte Änderungen'],
    },
  },
} satisfies Words;
