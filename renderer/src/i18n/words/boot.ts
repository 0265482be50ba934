import type { Words } from '../catalogue';

export const boot = {
  connecting: ['Connecting …', 'Verbinde …'],
  syncing: ['Loading your data …', 'Lade deine Daten …'],
  syncProgress: ['{{done}} of {{total}} tables', '{{done}} von {{total}} Tabellen'],
  failed: ['Your data could not be loaded', 'Deine Daten konnten nicht geladen werden'],
  signedOut: ['You are signed out', 'Du bist abgemeldet'],
} satisfies Words;
