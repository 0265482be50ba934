/*
 * Holds the English and German texts for the start of the page and for sign-in trouble that leaves
 * the session running.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The two `refreshDegraded` texts differ in what the user must expect: without stored credentials
 * a restart may end the session, while a server that fails to renew it calls for nothing now.
 */
export const words = {
  boot: {
    connecting: ['Connecting …', 'Verbinde …'],
    syncingData: ['Loading your data …', 'Lade deine Daten …'],
    connectionError: ['Your data could not be loaded', 'Deine Daten konnten nicht geladen werden'],
    reload: ['Reload', 'Neu laden'],
    brokenPage: ['This page has stopped working', 'Diese Seite funktioniert nicht mehr'],
  },
  auth: {
    linkRefused: [
      'The sign-in link could not be used. You stay signed in as before.',
      'Der Anmeldelink ließ sich nicht verwenden. Du bleibst angemeldet wie bisher.',
    ],
    refreshDegradedKeychain: [
      'Your sign-in could not be stored on this device. You may have to sign in again after a restart.',
      'Deine Anmeldung konnte auf diesem Gerät nicht gespeichert werden. Nach einem Neustart musst du dich vielleicht erneut anmelden.',
    ],
    refreshDegradedServer: [
      'Your sign-in could not be renewed just now. You can keep working.',
      'Deine Anmeldung konnte gerade nicht verlängert werden. Du kannst weiterarbeiten.',
    ],
  },
} satisfies Words;
