/*
 * Texts for the start of the application and for its failures, from connecting to a page that
 * stopped working. Each pair has English first, and `words/index.ts` groups them under `boot`.
 */
import type { Words } from '../catalogue';

export const boot = {
  connecting: ['Connecting …', 'Verbinde …'],
  syncingData: ['Loading your data …', 'Lade deine Daten …'],
  connectionError: ['Your data could not be loaded', 'Deine Daten konnten nicht geladen werden'],
  unknownError: [
    'Something went wrong. Please try again.',
    'Etwas ist schiefgelaufen. Bitte versuche es erneut.',
  ],
  signedOut: ['You are signed out', 'Du bist abgemeldet'],
  brokenPage: ['This page has stopped working', 'Diese Seite funktioniert nicht mehr'],
} satisfies Words;
