/*
 * Texts about signing out and about a sign-in that could not be stored or renewed, English before
 * German. `words/index.ts` places them under `auth`, which becomes the first part of their keys.
 */
import type { Words } from '../catalogue';

export const auth = {
  signOut: ['Sign out', 'Abmelden'],
  refreshDegradedKeychain: [
    'Your sign-in could not be stored on this device. You may have to sign in again after a restart.',
    'Deine Anmeldung konnte auf diesem Gerät nicht gespeichert werden. Nach einem Neustart musst du dich vielleicht erneut anmelden.',
  ],
  refreshDegradedServer: [
    'Your sign-in could not be renewed just now. You can keep working.',
    'Deine Anmeldung konnte gerade nicht verlängert werden. Du kannst weiterarbeiten.',
  ],
} satisfies Words;
