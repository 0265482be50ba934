import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** Chat and what the server tells people. */
export const messages = {
  chat_conversations: { access: access.recorded, silos: ['staff'] },
  chat_messages: { access: access.recorded },
  chat_conversation_participants: { access: access.recorded },
  chat_message_reactions: { access: access.recorded },
  chat_message_read_receipts: { access: access.recorded, fullMirror: false },
  notifications: {
    columns: {
      uuid: 'recipient_id company_id',
      text: 'title message type action_url',
      boolean: 'is_read',
      json: 'metadata',
    },
    access: access.recorded,
  },
} as const satisfies Record<string, TableDefinition>;
