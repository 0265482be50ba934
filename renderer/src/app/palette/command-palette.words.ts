/*
 * Holds the texts of the command palette as pairs, English first and German second. The code
 * reaches them through dotted paths such as `commands.category.recent`, so the nesting of the
 * object is part of the key. Renaming or moving an entry means changing the calls that name its
 * path.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `satisfies` checks the object against `Words` but keeps its exact keys in the type. The category
 * texts do more than label: the palette groups its rows by the translated heading, so two
 * categories that read alike in one language would merge into one group there. "Navigation" and
 * "Tabs" are the same in both languages, which is harmless because the two differ from each other.
 */
export const words = {
  commands: {
    title: ['Command palette', 'Befehlspalette'],
    placeholder: ['Type a command or a client’s name', 'Befehl oder Name eines Klienten'],
    empty: ['No command or client matches', 'Kein Befehl und kein Klient passt'],
    category: {
      general: ['General', 'Allgemein'],
      recent: ['Recently used', 'Zuletzt verwendet'],
      navigation: ['Navigation', 'Navigation'],
      tabs: ['Tabs', 'Tabs'],
      layout: ['Layout', 'Ansicht'],
      theme: ['Theme', 'Design'],
      clients: ['Clients', 'Klienten'],
    },
    nav: {
      clients: ['Go to Clients', 'Zu den Klienten'],
      workouts: ['Go to Workouts', 'Zum Training'],
      nutrition: ['Go to Nutrition', 'Zur Ernährung'],
      supplements: ['Go to Supplements', 'Zu den Supplementen'],
      surveys: ['Go to Surveys', 'Zu den Fragebögen'],
      tasks: ['Go to Tasks', 'Zu den Aufgaben'],
      chat: ['Go to Messages', 'Zu den Nachrichten'],
      analytics: ['Go to Analytics', 'Zu den Analysen'],
      team: ['Go to Team', 'Zum Team'],
      settings: ['Go to Settings', 'Zu den Optionen'],
      admin: ['Go to Company', 'Zur Firma'],
    },
    /** What somebody may type instead. */
    alias: {
      settings: ['Preferences', 'Einstellungen'],
      admin: ['Organisation', 'Unternehmen'],
    },
    action: {
      search: ['Search everything', 'Alles durchsuchen'],
      exercises: ['Open exercise library', 'Übungsbibliothek öffnen'],
      overview: ['Go to Overview', 'Zur Übersicht'],
      help: ['Open help', 'Hilfe öffnen'],
      notifications: ['Open notices', 'Meldungen öffnen'],
      closeTab: ['Close tab', 'Tab schließen'],
      closeOtherTabs: ['Close other tabs', 'Andere Tabs schließen'],
      toggleSidebar: ['Show or hide sidebar', 'Seitenleiste ein- oder ausblenden'],
      toggleBottomPanel: ['Show or hide bottom panel', 'Unteren Bereich ein- oder ausblenden'],
      toggleRightSidebar: [
        'Show or hide right sidebar',
        'Rechte Seitenleiste ein- oder ausblenden',
      ],
      notificationPanel: ['Show notices beside the page', 'Meldungen neben der Seite zeigen'],
      toggleTheme: ['Switch theme', 'Design wechseln'],
      darkTheme: ['Use dark theme', 'Dunkles Design verwenden'],
      lightTheme: ['Use light theme', 'Helles Design verwenden'],
    },
  },
} satisfies Words;
