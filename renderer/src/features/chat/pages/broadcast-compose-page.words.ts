/*
 * Holds the English and German texts for writing a broadcast, confirming it and reading its
 * delivery results. The keys under chat.broadcast are the paths that the page passes to t, so
 * renaming one here means changing its callers as well.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Each entry is a pair, English first and German second. Callers ask for 'chat.broadcast.confirm'
 * with a count, and i18next adds the plural suffix: 1 gives "Send to 1 client?", 3 gives "Send to
 * 3 clients?". Placeholders such as {{count}} must have the same name in both languages. The
 * satisfies clause checks the shape but keeps the exact keys in the type.
 */
export const words = {
  chat: {
    broadcast: {
      title: ['Broadcast', 'Rundnachricht'],
      subtitle: [
        'Each client receives it as a direct message from you.',
        'Alle Ausgewählten erhalten sie als Direktnachricht von dir.',
      ],
      recipients: ['Recipients', 'Empfänger'],
      recipientsSelected: ['{{count}} selected', '{{count}} ausgewählt'],
      message: ['Message', 'Nachricht'],
      removeAttachment: ['Remove attachment', 'Anhang entfernen'],
      send: ['Send broadcast', 'Rundnachricht senden'],
      confirm_one: ['Send to {{count}} client?', 'An {{count}} Klienten senden?'],
      confirm_other: ['Send to {{count}} clients?', 'An {{count}} Klienten senden?'],
      outcomes: ['Delivery', 'Zustellung'],
      notSent: [
        'Not delivered, or unclear: {{count}} of {{all}}',
        'Nicht zugestellt oder unklar: {{count}} von {{all}}',
      ],
      startNew: ['Start a new message', 'Neue Nachricht beginnen'],
      status: {
        sent: ['Sent', 'Gesendet'],
        skipped: ['Skipped', 'Übersprungen'],
        failed: ['Failed', 'Fehlgeschlagen'],
        unknown: ['Unknown', 'Unklar'],
      },
      reasons: {
        checkFailed: [
          'Permission could not be checked',
          'Die Berechtigung konnte nicht geprüft werden',
        ],
        notCoached: ['You don’t coach this client', 'Du betreust diese Person nicht'],
        notInCompany: ['Not a client of your company', 'Gehört nicht zu deinem Unternehmen'],
        conversationError: [
          'The conversation could not be opened',
          'Die Unterhaltung konnte nicht geöffnet werden',
        ],
        deliveryFailed: ['Nothing was delivered', 'Es wurde nichts zugestellt'],
        deliveryUnknown: [
          'Check the conversation before sending again',
          'Prüfe die Unterhaltung, bevor du erneut sendest',
        ],
        skipped: ['The server left this client out', 'Der Server hat diese Person ausgelassen'],
      },
    },
  },
} satisfies Words;
