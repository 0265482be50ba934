/*
 * Texts for the navigation and the frame around the pages, in three exports that `words/index.ts`
 * lists as separate top keys.
 */
import type { Words } from '../catalogue';

export const nav = {
  clients: ['Clients', 'Klienten'],
} satisfies Words;

export const desktopNav = {
  mainNavigation: ['Main navigation', 'Hauptnavigation'],
  browse: ['Browse', 'Liste'],
  hideSidebar: ['Hide sidebar', 'Seitenleiste ausblenden'],
} satisfies Words;

/**
 * `switchLanguage` looks reversed but is right: it names the language to switch to, in that
 * language. `signOutLoses` needs a `count`, even though its singular spells the number out.
 */
export const shell = {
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
} satisfies Words;
