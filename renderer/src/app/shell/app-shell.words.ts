/*
 * Texts for the frame around the pages, each a pair with English first and German second. The
 * nested keys form the dotted path that components pass to the translation function, so
 * desktopNav.hideSidebar is found under desktopNav. Renaming a key therefore means changing its
 * callers too.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Names in double braces are filled in by the caller and must be spelled alike in both languages.
 * The endings _one and _other are i18next plural forms: callers ask for sync.unsent.count with a
 * count, and 1 picks the first form while 2 picks the other. The satisfies clause checks the shape
 * against Words but keeps the exact keys in the inferred type. The compact group repeats several
 * names in shorter wording, so a changed term may need changing in both places.
 */
export const words = {
  desktopNav: {
    mainNavigation: ['Main navigation', 'Hauptnavigation'],
    overview: ['Overview', 'Übersicht'],
    messages: ['Messages', 'Nachrichten'],
    library: ['Library', 'Bibliothek'],
    analytics: ['Analytics', 'Analysen'],
    browse: ['Show or hide the list', 'Liste ein- oder ausblenden'],
    company: ['Company', 'Firma'],
    hideSidebar: ['Hide sidebar', 'Seitenleiste ausblenden'],
    contentType: ['Kind of content', 'Art des Inhalts'],
    compact: {
      overview: ['Overview', 'Übersicht'],
      clients: ['Clients', 'Klienten'],
      chat: ['Messages', 'Nachrichten'],
      library: ['Library', 'Bibliothek'],
      tasks: ['Tasks', 'Aufgaben'],
      analytics: ['Analytics', 'Analysen'],
      browse: ['List', 'Liste'],
      notifications: ['Notices', 'Meldungen'],
      company: ['Company', 'Firma'],
      settings: ['Settings', 'Optionen'],
    },
  },
  shell: {
    userProfile: ['Your account: {{name}}', 'Dein Konto: {{name}}'],
    resize: ['Resize: {{panel}}', 'Größe ändern: {{panel}}'],
    status: {
      dataAsOf: ['Data from {{time}}', 'Daten vom {{time}}'],
      commandPalette: ['{{keys}} Commands', '{{keys}} Befehle'],
      toggleSidebar: ['{{keys}} Sidebar', '{{keys}} Seitenleiste'],
    },
  },
  ai: {
    title: ['AI connections', 'KI-Verbindungen'],
    shortTitle: ['AI', 'KI'],
    disabledTitle: [
      'AI is not available in this version',
      'KI ist in dieser Version nicht verfügbar',
    ],
  },
  aiChat: {
    shortTitle: ['AI', 'KI'],
    toggle: ['Show or hide the AI chat', 'KI-Chat ein- oder ausblenden'],
  },
  team: { members: ['Members', 'Mitglieder'] },
  programStudio: {
    sidebarHelp: [
      'A programme puts training, nutrition and habits into phases.',
      'Ein Programm ordnet Training, Ernährung und Gewohnheiten in Phasen.',
    ],
    openLibrary: ['Open the programme library', 'Programmbibliothek öffnen'],
  },
  common: { initialSync: ['First synchronisation …', 'Erste Synchronisierung …'] },
  sync: {
    unsent: {
      count_one: ['{{count}} change not sent', '{{count}} Änderung nicht gesendet'],
      count_other: ['{{count}} changes not sent', '{{count}} Änderungen nicht gesendet'],
    },
  },
} satisfies Words;
