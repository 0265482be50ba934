/*
 * Holds the English and German texts of the about page and of the setting for usage data. The page
 * builds the keys for 'checking' and 'error' from the status itself, so these two must be spelled
 * like the status values.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The description under productUsage also says what reaches the server with sharing switched off,
 * so it has to change together with what is sent.
 */
export const words = {
  settings: {
    about: {
      version: ['Version', 'Version'],
      updates: ['Updates', 'Updates'],
      check: ['Check for updates', 'Nach Updates suchen'],
      states: {
        unconfigured: [
          'This installation does not update itself.',
          'Diese Installation aktualisiert sich nicht selbst.',
        ],
        'up-to-date': ['You have the latest version.', 'Du hast die neueste Version.'],
        checking: ['Checking …', 'Suche läuft …'],
        error: [
          'Updates could not be checked or loaded. Please try again later.',
          'Updates konnten nicht gesucht oder geladen werden. Bitte versuche es später erneut.',
        ],
      },
    },
  },
  productUsage: {
    title: ['Usage data', 'Nutzungsdaten'],
    label: ['Share usage data', 'Nutzungsdaten teilen'],
    description: [
      'Tells us which screens and features are used on this computer, never what you or your clients enter. Working time and catalogue searches reach the server regardless.',
      'Zeigt uns, welche Ansichten und Funktionen auf diesem Computer genutzt werden, nie, was du oder deine Klienten eingeben. Arbeitszeit und Suchen in den Katalogen erhält der Server unabhängig davon.',
    ],
    error: ['The setting could not be saved.', 'Die Einstellung konnte nicht gespeichert werden.'],
  },
} satisfies Words;
