/*
 * Holds the English and German texts of the chat list, its search and its empty states, as a tree
 * whose paths are the translation keys, such as chat.list.search.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Each pair has English first and German second, so swapping them would show the wrong language.
 * Both texts of newestHits need the {{count}} placeholder, which MessageHits fills with the number
 * of hits. With satisfies, the shape is checked against Words while the exact keys stay known to
 * the compiler.
 */
export const words = {
  chat: {
    list: {
      search: ['Search messages', 'Nachrichten suchen'],
      archived: ['Archived', 'Archiv'],
      conversations: ['Conversations', 'Unterhaltungen'],
      messages: ['Messages', 'Nachrichten'],
      newestHits: [
        'The newest {{count}} matches. Type more to narrow them down.',
        'Die neuesten {{count}} Treffer. Tippe weiter, um sie einzugrenzen.',
      ],
      onlyInArchive: ['Found in the archive only', 'Nur im Archiv gefunden'],
      onlyInActive: ['Found among the active only', 'Nur unter den aktiven gefunden'],
      showArchive: ['Show the archive', 'Archiv zeigen'],
      showActive: ['Show the active', 'Aktive zeigen'],
      noArchived: ['No archived conversations', 'Keine archivierten Unterhaltungen'],
    },
    noConversations: ['No conversations', 'Keine Unterhaltungen'],
    noConversationsHint: [
      'Your chats with clients and colleagues will appear here.',
      'Hier stehen deine Chats mit Klienten und Kollegen.',
    ],
    noContacts: ['Nobody to write to yet', 'Noch niemand zum Anschreiben'],
    noContactsHint: [
      'People appear here once they have joined the company.',
      'Personen erscheinen hier, sobald sie dem Unternehmen beigetreten sind.',
    ],
    searchConversations: ['Search conversations', 'Unterhaltungen suchen'],
    searchContacts: ['Search people', 'Personen suchen'],
  },
} satisfies Words;
