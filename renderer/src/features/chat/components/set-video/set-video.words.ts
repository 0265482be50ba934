/*
 * Holds the texts for sets in a chat, as pairs of English and German in that order. The
 * placeholder {{number}} is filled by the card, and unavailable and existingDraft are the two
 * refusals that SetVideoChatEntry can show.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  chat: {
    setVideo: {
      title: ['Set video', 'Satzvideo'],
      set: ['Set {{number}}', 'Satz {{number}}'],
      open: ['Open set video', 'Satzvideo öffnen'],
      reply: ['Reply in chat', 'Im Chat antworten'],
      feedback: ['Video feedback', 'Video-Feedback'],
      remove: ['Remove set video', 'Satzvideo entfernen'],
      unavailable: [
        'The conversation with this client is not available.',
        'Die Unterhaltung mit diesem Klienten ist nicht verfügbar.',
      ],
      existingDraft: [
        'Another set is waiting in this chat. Send or remove it first.',
        'In diesem Chat wartet bereits ein anderer Satz. Sende oder entferne ihn zuerst.',
      ],
    },
  },
} satisfies Words;
