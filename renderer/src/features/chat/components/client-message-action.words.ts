/*
 * Supplies the English and German label of the button that opens a client's chat.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  clients: { workspace: { writeMessage: ['Write message', 'Nachricht schreiben'] } },
} satisfies Words;
