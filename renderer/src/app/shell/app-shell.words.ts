import type { Words } from '@/i18n/catalogue';

export const words = {
  auth: {
    signOut: ['Sign out', 'Abmelden'],
  },
  nav: {
    clients: ['Clients', 'Klienten'],
  },
  desktopNav: {
    mainNavigation: ['Main navigation', 'Hauptnavigation'],
    browse: ['Browse', 'Liste'],
    hideSidebar: ['Hide sidebar', 'Seitenleiste ausblenden'],
  },
  shell: {
    userProfile: ['Your account: {{name}}', 'Dein Konto: {{name}}'],
    lightTheme: ['Light', 'Hell'],
    darkTheme: ['Dark', 'Dunkel'],
    switchLanguage: ['Auf Deutsch wechseln', 'Switch to English'],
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
  sync: {
    unsent: {
      count_one: ['{{count}} change not sent', '{{count}} Änderung nicht gesendet'],
      count_other: ['{{count}} changes not sent', '{{count}} Änderungen nicht gesendet'],
    },
  },
} satisfies Words;

declare module '@/i18n/catalogue' {
  interface WordFiles {
    appShell: typeof words;
  }
}
