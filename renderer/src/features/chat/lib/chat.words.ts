/*
 * Supplies the chat texts as pairs, English first and German second. The nesting gives each pair
 * its key, so the entry under time is read as chat.time.yesterday.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `satisfies` checks the shape and still keeps the literal keys in the type. Placeholders such as
 * {{attempt}} are filled by name, so both languages of a pair need the same spelling as the
 * caller.
 */
export const words = {
  chat: {
    tabTitle: ['Chat: {{name}}', 'Chat: {{name}}'],
    tabTitleFallback: ['Chat', 'Chat'],
    conversationFallback: ['Chat', 'Chat'],
    newChat: ['New chat', 'Neuer Chat'],
    createGroup: ['New group', 'Neue Gruppe'],
    send: ['Send', 'Senden'],
    you: ['You', 'Du'],
    someone: ['Someone', 'Jemand'],
    group: ['Group', 'Gruppe'],
    uploadFailed: [
      'The file could not be sent. Please try again.',
      'Die Datei konnte nicht gesendet werden. Bitte versuche es erneut.',
    ],
    conversationDeleted: ['This conversation was deleted', 'Diese Unterhaltung wurde gelöscht'],
    time: {
      yesterday: ['Yesterday', 'Gestern'],
    },
    connection: {
      lost: ['Chat is not connected', 'Der Chat ist nicht verbunden'],
      maxAttempts: ['The chat server can’t be reached', 'Der Chat-Server ist nicht erreichbar'],
      networkOffline: ['No network connection', 'Keine Netzwerkverbindung'],
      authRequired: ['Sign in again to chat', 'Melde dich zum Chatten erneut an'],
      reconnecting: [
        'Reconnecting ({{attempt}} of {{max}}) …',
        'Verbinde erneut ({{attempt}} von {{max}}) …',
      ],
      reconnectingSlowly: ['Still trying to connect …', 'Verbindung wird weiter versucht …'],
    },
  },
} satisfies Words;
